using System.Numerics;

/// <summary>
/// What karma costs in one kind of run: which curses come, how often and for how many floors, and how high the grades
/// are.
/// </summary>
[Folder("karma/modes")]
public sealed class KarmaModeProfile : ContentRecord, IChecked
{
    static readonly Vector3 _usualWeights = new(40, 30, 30);

    /// <summary>Nothing reads it: <see cref="KarmaCardCatalog"/> says which profile counts where.</summary>
    public CampaignDifficulty difficulty;
    public bool expiresAfterFloors = true;

    /// <summary>How often the grades 1, 2 and 3 are drawn.</summary>
    public Vector3 gradeWeights = _usualWeights;

    public List<NegativeEntry> negatives = [];

    /// <summary>The curse for each of the three grades that is given when no other one is left.</summary>
    public KarmaNegativeEffect?[]? exhaustedFallbacks = new KarmaNegativeEffect?[3];

    /// <summary>For how many floors curses last that aren't among <see cref="negatives"/>.</summary>
    public int fallbackDurationFloors = 3;

    /// <summary>The curses that can be drawn, each once.</summary>
    public IEnumerable<KarmaNegativeEffect> GetCandidates() =>
        negatives
            .Where(entry => Valid(entry.weight) > 0)
            .Select(entry => entry.effect)
            .DistinctBy(effect => effect.EffectId);

    public float GetWeight(KarmaNegativeEffect effect) =>
        negatives.Find(entry => entry.effect == effect) is { } entry ? Valid(entry.weight) : 0;

    /// <summary>In floors; 0 when the curse lasts for the whole run.</summary>
    public int GetDuration(string? effectId) =>
        expiresAfterFloors
            ? Math.Max(
                1,
                negatives.Find(entry => entry.effect.EffectId == effectId)?.durationFloors ?? fallbackDurationFloors
            )
            : 0;

    public KarmaNegativeEffect? GetFallback(int grade) =>
        exhaustedFallbacks?.ElementAtOrDefault(Math.Clamp(grade, 1, 3) - 1);

    public int RollGrade(Func<double> rng)
    {
        Vector3 weights = new(Valid(gradeWeights.X), Valid(gradeWeights.Y), Valid(gradeWeights.Z));
        return RollGrade(weights == Vector3.Zero ? _usualWeights : weights, rng);
    }

    /// <summary>For runs without a profile.</summary>
    public static int RollUsualGrade(Func<double> rng) => RollGrade(_usualWeights, rng);

    public void Check(ContentCheck check)
    {
        check.That(fallbackDurationFloors >= 1, fallbackDurationFloors);
        check.That(gradeWeights is { X: >= 0, Y: >= 0, Z: >= 0 }, gradeWeights);
        if (exhaustedFallbacks is not { Length: 3 } || exhaustedFallbacks.Contains(null))
            check.Mistake("expected a curse for each of the three grades", nameof(exhaustedFallbacks));
    }

    static int RollGrade(Vector3 weights, Func<double> rng)
    {
        double roll = rng() * (weights.X + weights.Y + weights.Z);
        if (roll < weights.X)
            return 1;
        return roll < weights.X + weights.Y ? 2 : 3;
    }

    /// <summary>A weight below 0, or one that is no finite number, counts as 0.</summary>
    static float Valid(float weight) => float.IsFinite(weight) ? Math.Max(0, weight) : 0;

    public sealed class NegativeEntry : IChecked
    {
        public required KarmaNegativeEffect effect;
        public float weight = 1;
        public int durationFloors = 3;

        public void Check(ContentCheck check)
        {
            check.That(weight >= 0, weight);
            check.That(durationFloors >= 1, durationFloors);
        }
    }
}
