/// <summary>What the builder is told, and what it answers.</summary>
public static partial class OptimisticKarmaOfferBuilder
{
    public sealed class BuildInputs
    {
        public string? RunId;
        public KarmaRngContract? Contract;
        public int KarmaLevel;
        public PlayerType PlayerType;
        public IReadOnlySet<string>? AcquiredPositiveIds,
            AcquiredNegativeIds;
        public IReadOnlyList<KarmaPositiveEffect>? AllPositives;

        /// <summary>Two cards of a group meet only when nothing else is left.</summary>
        public Func<KarmaCardEffect, string?>? ResolveGroupId;

        public Predicate<KarmaPositiveEffect>? AdditionalEligibility;
        public int MaxCardCount;

        /// <summary>Replaced by the curses of the profile when there is one.</summary>
        public IReadOnlyList<KarmaNegativeEffect>? NegativePool;

        public Predicate<KarmaNegativeEffect>? NegativeEligibility;
        public Func<KarmaPositiveEffect, KarmaNegativeEffect, bool>? IsPairAllowed;
        public KarmaModeProfile? ModeProfile;
    }

    public sealed class BuildResult
    {
        public List<BuiltCard> Cards = [];
        public string CardsHash = "";
        public string SeedSource = "";
        public bool ContainsRandomBlessReward;

        /// <summary>Why there are no cards.</summary>
        public string? BailReason;
    }

    public readonly record struct BuiltCard(
        string PositiveEffectId,
        string NegativeEffectId,
        int Grade,
        int RewardBlessItemId = 0,
        IReadOnlyList<string>? RewardBlessTags = null
    );
}
