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

        /// <summary>Below 1 for as many as a level usually has.</summary>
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

        /// <summary>
        /// Of the cards as they are drawn. An offer has another one, since it also counts the blessings that they give.
        /// </summary>
        public string CardsHash = "";

        /// <summary>Whether the server could draw the same cards. Only tests ask.</summary>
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
