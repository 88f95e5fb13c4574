/// <summary>The names by which others ask for <see cref="EffectOf"/>.</summary>
public sealed partial class StoneSubOptionPool
{
    public static bool IsInvincibilityOnHitChanceOption(string? key) =>
        NormalizeOptionKey(key) == InvincibilityOnHitChanceOptionKey;

    public static bool IsKarmaGainPercentOption(string? key) => NormalizeOptionKey(key) == KarmaGainPercentOptionKey;

    public static bool IsExtraGoldOnGainChanceOption(string? key) =>
        NormalizeOptionKey(key) == ExtraGoldOnGainChanceOptionKey;

    /// <summary>Whether the sentence that describes the option names its value already.</summary>
    public static bool IsValueIncludedInDescriptionOption(string? key) => EffectOf(key) is { NamesAmount: true };

    public static bool IsRuntimeEffectOption(string? key) => EffectOf(key) is not null;
}
