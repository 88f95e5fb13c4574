using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Engine;

/// <summary>
/// What an effect draws while its card is taken. A card of an offer draws the same however often it is taken, also
/// after a restart.
/// </summary>
public sealed class CardChance(KarmaManager karma)
{
    int _effectsApplied,
        _seed;
    string? _effectId;

    /// <summary>The offer whose card is being taken.</summary>
    public string OfferKey { get; set; } = "";

    /// <summary>Always the same number for a text, and never below 0.</summary>
    public static int StablePositiveHash(string? value)
    {
        int hash = 23;
        foreach (char letter in value ?? "")
            hash = unchecked(hash * 31 + letter);
        return hash & int.MaxValue;
    }

    /// <summary>Only during this call the effect can draw.</summary>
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
        (_effectId, _seed) = (effect.EffectId, Math.Max(1, StablePositiveHash(key)));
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
    /// Gives the effect its chance, which begins anew with each call. False when its card isn't being taken.
    /// </summary>
    public bool TryBegin(string? effectId, [NotNullWhen(true)] out IChance? random)
    {
        bool isDrawing = _effectId is not null && _effectId == (effectId ?? "");
        random = isDrawing ? new SeededChance(_seed) : null;
        return random is not null;
    }

    public void Reset() => _effectsApplied = 0;
}
