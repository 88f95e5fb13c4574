using Engine;

/// <summary>Where something breaks, a bomb was hidden.</summary>
public sealed class KarmaNegativeObstacleJerrySpawnEffect : KarmaNegativeEffect
{
    public required Template jerryTrapPrefab;

    /// <summary>Of the hero's health, in percent.</summary>
    public required float maxHpPercent;

    public override void Apply(Player player)
    {
        KarmaManager.Instance.OnDestructibleBroken += Hide;
    }

    public override void CleanUp(Player player)
    {
        KarmaManager.Instance.OnDestructibleBroken -= Hide;
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [(int)MathF.Round(maxHpPercent)];

    void Hide(GridFeature feature)
    {
        if (
            feature.ThisGrid is not { } cell
            || CursedTraps.Lay(jerryTrapPrefab, cell, feature.Object.GetInParents<RoomController>(alsoInactive: true))
                is not { } trap
        )
            return;
        (trap as TrapJerry)?.SetMaxHpFraction(maxHpPercent / 100);
        ShowOn(trap);
    }
}
