using Engine;

/// <summary>Whoever burns to death sets fire to all around.</summary>
public sealed partial class PlayerMage
{
    /// <summary>In cells.</summary>
    public int breakthrough3BurnSpreadRadius;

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
        int reach = breakthrough3BurnSpreadRadius;
        if (deadEnemy.ConditionHandler?.HasStatus(StatusType.Burn) != true || (deadEnemy.DieGrid ?? deadEnemy.ThisGrid) is not { } middle) return;
        for (int x = -reach; x <= reach; x++)
            for (int y = -reach; y <= reach; y++)
                if (GridRepository.Instance?.GetGridAt(middle.pos + new Vector2Int(x, y))?.GridEntity is Enemy { IsDie: false } near && near != deadEnemy)
                    near.ConditionHandler?.AddEffect(StatusType.Burn, burnGrade, this, breakthrough3BurnSpreadSourceMarker);
    }
}
