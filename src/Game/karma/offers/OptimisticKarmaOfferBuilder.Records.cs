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

        /// <summary>An offer holds two cards of one group only when no other cards are left.</summary>
        public Func<KarmaCardEffect, string?>? ResolveGroupId;

        public Predicate<KarmaPositiveEffect>? AdditionalEligibility;

        /// <summary>Below 1 for the usual number of cards.</summary>
        public int MaxCardCount;

        /// <summary>The curses that can be drawn where there is no <see cref="ModeProfile"/>.</summary>
        public IReadOnlyList<KarmaNegativeEffect>? NegativePool;

        public Predicate<KarmaNegativeEffect>? NegativeEligibility;
        public Func<KarmaPositiveEffect, KarmaNegativeEffect, bool>? IsPairAllowed;
        public KarmaModeProfile? ModeProfile;
    }

    public sealed class BuildResult
    {
        public List<BuiltCard> Cards = [];

        /// <summary>
        /// Stands for the cards as they were drawn here. The hash of the whole offer differs, since it also covers the
        /// blessings that cards give.
        /// </summary>
        public string CardsHash = "";

        /// <summary>Says whether the server could draw the same cards. Only tests read it.</summary>
        public string SeedSource = "";

        /// <summary>Nothing reads it: each card is asked for its blessing once it is drawn.</summary>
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
