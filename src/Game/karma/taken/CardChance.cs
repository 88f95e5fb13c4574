using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Engine;

/// <summary>
/// Gives an effect its random numbers while its card is being taken. For a card from an offer they are always the same,
/// so closing and opening the game brings no better ones.
/// </summary>
public sealed class CardChance(KarmaManager karma)
{
    int _effectsApplied,
        _seed;
    string? _effectId;

    /// <summary>Names the offer whose card is being taken; empty for a card without an offer.</summary>
    public string OfferKey { get; set; } = "";

    public static int SeedOf(string key) => Math.Max(1, StablePositiveHash(key));

    /// <summary>Always the same number for a text, and never below 0.</summary>
    public static int StablePositiveHash(string? value)
    {
        int hash = 23;
        foreach (char letter in value ?? "")
            hash = unchecked(hash * 31 + letter);
        return hash & int.MaxValue;
    }

    /// <summary>Lets the effect draw random numbers, but only during this call.</summary>
    public void During(KarmaCardEffect effect, Action apply)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        string run = string.Create(
            CultureInfo.InvariantCulture,
            $"KarmaEffect|run:{save.ActiveRun.runId}|seed:{save.ActiveRun.karmaRng.seed}"
        );
        string key =
            OfferKey.Length > 0
                ? $"{run}|offer:{OfferKey}|effect:{effect.EffectId}"
                : string.Create(
                    CultureInfo.InvariantCulture,
                    $"{run}|effect:{effect.EffectId}|stage:{(int)save.CurrentStage}|"
                        + $"floor:{save.CurrentFloorInStage}|karma:{karma.Gauge.Level}|ord:{_effectsApplied}"
                );
        _effectsApplied++;
        (_effectId, _seed) = (effect.EffectId, SeedOf(key));
        try
        {
            apply();
        }
        finally
        {
            _effectId = null;
        }
    }

    /// <summary>
    /// Gives the effect its generator, which starts from the beginning at each call. False when its card isn't being
    /// taken.
    /// </summary>
    public bool TryBegin(string? effectId, [NotNullWhen(true)] out IChance? random)
    {
        random = _effectId is not null && _effectId == effectId ? new SeededChance(_seed) : null;
        return random is not null;
    }

    public void Reset() => _effectsApplied = 0;
}
