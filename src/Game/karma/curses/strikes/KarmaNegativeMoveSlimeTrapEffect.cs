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

    public override void Begin(WorkingCard card)
    {
        if (additiveChance)
        {
            KarmaNegativeRuntimeState curses = KarmaNegativeRuntimeState.For(card.Hero);
            card.Listen(() => curses.AddSlime(card, spawnChance, slimeTrapPrefab), () => curses.RemoveSlime(card));
            return;
        }
        KarmaManager karma = KarmaManager.Instance;
        card.Listen(() => karma.OnPlayerAboutToMove += Leave, () => karma.OnPlayerAboutToMove -= Leave);

        void Leave(Grid from, Grid to)
        {
            if (Game.Of<IChance>().Part() > spawnChance || from.HasCovers)
                return;
            if (CursedTraps.Lay(slimeTrapPrefab, from, GameManager.Instance.CurrentRoom) is not null)
                card.ShowOn(card.Hero);
        }
    }

    public override object[] GetDescriptionArguments() => [Percent(spawnChance)];
}
