/// <summary>From the third breakthrough on, a foe who dies while burning sets fire to all foes around.</summary>
public sealed partial class PlayerMage
{
    /// <summary>In cells.</summary>
    public int breakthrough3BurnSpreadRadius;

    /// <summary>
    /// The owner of these burns. It differs from that of the attacks, so that both count at the same time.
    /// </summary>
    readonly object breakthrough3BurnSpreadSourceMarker = new();

    protected override void Enabled()
    {
        base.Enabled();
        EventManager.Instance.OnEnemyPreDeath += HandleEnemyPreDeath;
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnEnemyPreDeath -= HandleEnemyPreDeath;
        base.Disabled();
    }

    void HandleEnemyPreDeath(Enemy deadEnemy)
    {
        // A mage who is only shown on a screen fights nobody.
        if (!RuntimeInitializationSucceeded || BreakthroughLevel < 3)
            return;
        if (!deadEnemy.ConditionHandler.HasStatus(StatusType.Burn) || deadEnemy.DieGrid is not { } middle)
            return;
        foreach (Grid cell in new CellSquare(middle, breakthrough3BurnSpreadRadius))
            if (cell.GridEntity is Enemy { IsDie: false } near && near != deadEnemy)
                near.ConditionHandler.AddEffect(StatusType.Burn, burnGrade, this, breakthrough3BurnSpreadSourceMarker);
    }
}
