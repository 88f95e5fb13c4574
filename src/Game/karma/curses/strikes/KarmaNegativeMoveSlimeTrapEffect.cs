using Engine;

/// <summary>Now and then the hero leaves slime behind him, which holds anybody who steps on it.</summary>
public sealed class KarmaNegativeMoveSlimeTrapEffect : KarmaNegativeEffect
{
    public required float spawnChance;
    public required Template slimeTrapPrefab;

    /// <summary>
    /// Whether the chances of all such cards are added up for a single draw. Otherwise each card draws for itself.
    /// </summary>
    public bool additiveChance;

    public override void Apply(Player player)
    {
        if (additiveChance)
            KarmaNegativeRuntimeState.For(player).AddSlime(this, spawnChance, slimeTrapPrefab);
        else
            KarmaManager.Instance.OnPlayerAboutToMove += Leave;
    }

    public override void CleanUp(Player player)
    {
        KarmaManager.Instance.OnPlayerAboutToMove -= Leave;
        player.Object.Get<KarmaNegativeRuntimeState>()?.RemoveSlime(this);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(spawnChance)];

    void Leave(Grid from, Grid to)
    {
        GameManager game = GameManager.Instance;
        if (Game.Of<IChance>().Part() > spawnChance || from.HasCovers || game.ActivePlayer is not { } hero)
            return;
        if (CursedTraps.Lay(slimeTrapPrefab, from, game.CurrentRoom) is not null)
            ShowOn(hero);
    }
}
