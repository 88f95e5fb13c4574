/// <summary>Effects that a step sets off may happen twice.</summary>
public sealed class KarmaPositiveMovementEffectRetriggerEffect : KarmaPositiveEffect
{
    public required float chance;

    public override void Begin(WorkingCard card) => card.TuneRun(run => run.MovementEffectRetriggerChance = chance);

    public override object[] GetDescriptionArguments() => [Percent(chance)];
}
