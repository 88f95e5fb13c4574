/// <summary>Nothing heals the hero, whatever he eats or drinks.</summary>
public sealed class KarmaNegativeBlockHealingEffect() : KarmaNegativeFlagEffect(KarmaNegativeFlag.BlockHealing);
