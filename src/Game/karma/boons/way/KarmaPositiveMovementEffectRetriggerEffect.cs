/// <summary>Effects that a step sets off may happen twice.</summary>
public sealed class KarmaPositiveMovementEffectRetriggerEffect : KarmaPositiveEffect
{
    public required float chance;

    public override void Apply(Player player) => KarmaRuntimeModifiers.MovementEffectRetriggerChance = chance;

    public override void CleanUp(Player player)
    {
        KarmaRuntimeModifiers.MovementEffectRetriggerChance = TakeBack(
            KarmaRuntimeModifiers.MovementEffectRetriggerChance,
            chance
        );
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(chance)];
}
