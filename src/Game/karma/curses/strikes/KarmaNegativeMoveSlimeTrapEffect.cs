using Engine;

/// <summary>Now and then the hero leaves slime behind him, which holds whoever comes back that way.</summary>
public sealed class KarmaNegativeMoveSlimeTrapEffect : KarmaNegativeEffect
{
    public float spawnChance = 0.1f;
    public Template? slimeTrapPrefab;

    /// <summary>One roll for all cards of that kind, in place of one for each.</summary>
    public bool additiveChance;

    public override void Apply(Player player)
    {
        if (additiveChance)
            KarmaNegativeRuntimeState.For(player).AddSlime(this, spawnChance, slimeTrapPrefab);
        else if (KarmaManager.Instance is { } karma)
            karma.OnPlayerAboutToMove += Leave;
    }

    public override void CleanUp(Player player)
    {
        if (KarmaManager.TryGetInstance(out KarmaManager? karma))
            karma.OnPlayerAboutToMove -= Leave;
        player.Object.Get<KarmaNegativeRuntimeState>()?.RemoveSlime(this);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(spawnChance)];

    void Leave(Grid from, Grid to)
    {
        if (
            slimeTrapPrefab is null
            || Game.Of<IChance>().Part() > spawnChance
            || from.HasCovers
            || GameManager.InstanceOrNone is not { ActivePlayer: { } hero } game
        )
            return;
        if (CursedTraps.Lay(slimeTrapPrefab, from, game.CurrentRoom) is not null)
            ShowOn(hero);
    }
}
