using Engine;

/// <summary>Whoever burns to death sets fire to all around.</summary>
public sealed partial class PlayerMage
{
    const int Breakthrough3BurnSpreadRadius = 2;

    /// <summary>Whose burns these are, so that they count beside those of the attacks.</summary>
    readonly object breakthrough3BurnSpreadSourceMarker = new();

    EventManager? _heard;

    void SubscribeBreakthrough3BurnSpread()
    {
        if (_heard is not null || EventManager.Instance is not { } events) return;
        _heard = events;
        events.OnEnemyPreDeath += HandleEnemyPreDeath;
    }

    void UnsubscribeBreakthrough3BurnSpread()
    {
        if (_heard is not { } events) return;
        _heard = null;
        events.OnEnemyPreDeath -= HandleEnemyPreDeath;
    }

    void HandleEnemyPreDeath(Enemy deadEnemy)
    {
        const int Reach = Breakthrough3BurnSpreadRadius;
        if (deadEnemy.ConditionHandler?.HasStatus(StatusType.Burn) != true || (deadEnemy.DieGrid ?? deadEnemy.ThisGrid) is not { } middle) return;
        for (int x = -Reach; x <= Reach; x++)
            for (int y = -Reach; y <= Reach; y++)
                if (GridRepository.Instance?.GetGridAt(middle.pos + new Vector2Int(x, y))?.GridEntity is Enemy { IsDie: false } near && near != deadEnemy)
                    near.ConditionHandler?.AddEffect(StatusType.Burn, 0, this, breakthrough3BurnSpreadSourceMarker);
    }
}
