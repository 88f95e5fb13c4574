/// <summary>What a step sets off may happen twice.</summary>
public sealed class KarmaPositiveMovementEffectRetriggerEffect : KarmaPositiveEffect
{
    const float RetriggerChance = 0.5f;

    public override void Apply(Player player) => KarmaRuntimeModifiers.MovementEffectRetriggerChance = RetriggerChance;

    public override void CleanUp(Player player)
    {
        KarmaRuntimeModifiers.MovementEffectRetriggerChance = Own(
            KarmaRuntimeModifiers.MovementEffectRetriggerChance,
            RetriggerChance,
            -1
        );
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(RetriggerChance)];
}
