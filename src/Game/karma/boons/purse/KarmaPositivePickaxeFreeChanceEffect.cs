/// <summary>
/// Adds to the run's chance of a free pickaxe use, so several cards sum.
/// </summary>
public sealed class KarmaPositivePickaxeFreeChanceEffect : KarmaPositiveEffect
{
    public required float freeChance;

    public override void Begin(WorkingCard card) => card.TuneRun(run => run.PickaxeFreeChance += freeChance);

    public override object[] GetDescriptionArguments() => [Percent(freeChance)];
}
