/// <summary>Whoever burns to death sets fire to all around.</summary>
public sealed partial class PlayerMage
{
    /// <summary>In cells.</summary>
    public int breakthrough3BurnSpreadRadius;

    /// <summary>Whose burns these are, so that they count beside those of the attacks.</summary>
    readonly object breakthrough3BurnSpreadSourceMarker = new();

    EventManager? _burnEvents;

    void SubscribeBreakthrough3BurnSpread()
    {
        if (_burnEvents is not null)
            return;
        EventManager events = EventManager.Instance;
        _burnEvents = events;
        events.OnEnemyPreDeath += HandleEnemyPreDeath;
    }

    void UnsubscribeBreakthrough3BurnSpread()
    {
        if (_burnEvents is not { } events)
            return;
        _burnEvents = null;
        events.OnEnemyPreDeath -= HandleEnemyPreDeath;
    }

    void HandleEnemyPreDeath(Enemy deadEnemy)
    {
        if (
            !deadEnemy.ConditionHandler.HasStatus(StatusType.Burn)
            || (deadEnemy.DieGrid ?? deadEnemy.ThisGrid) is not { } middle
        )
            return;
        foreach (Grid cell in new CellSquare(middle, breakthrough3BurnSpreadRadius))
            if (cell.GridEntity is Enemy { IsDie: false } near && near != deadEnemy)
                near.ConditionHandler.AddEffect(StatusType.Burn, burnGrade, this, breakthrough3BurnSpreadSourceMarker);
    }
}
