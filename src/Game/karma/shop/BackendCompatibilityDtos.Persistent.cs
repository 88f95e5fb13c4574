/*
 * Holds what an account owns, its permanent levels and its grants, with two spellings for fields
 * that can arrive either way. The Resolve methods take the lower-case field if it is filled and
 * the capitalised one otherwise, so readers should call them rather than read one spelling. What
 * counts as filled depends on the type of the field.
 */
namespace OutGame.Backend;

/// <summary>
/// The server's answers in the form in which managers take them. Some answers spell their fields with a capital.
/// </summary>
public static partial class BackendCompatibilityDtos
{
    /// <summary>What the account has collected, and what it bought in the karma shop.</summary>
    public sealed class PersistentAuthorityStateDto
    {
        public bool ok;
        public string? error;
        public int crystalFragments;
        public int shineCrystals;
        public int preservedFood;
        public int chocolate;
        public int universalFragment;
        public int eventCoin;
        public int equipmentFragmentNormal;
        public int equipmentFragmentAdvanced;
        public int equipmentFragmentRare;
        public int equipmentFragmentEpic;
        public int equipmentFragmentLegend;
        public List<PermanentLevelEntryDto>? permanentLevels,
            PermanentLevels;
        public List<PendingGrantEntryDto>? pendingGrants,
            PendingGrants;
        public List<PendingGrantEntryDto>? consumedPendingGrants,
            ConsumedPendingGrants;

        /// <summary>
        /// Only null falls through to the other spelling. An empty lower-case list is an answer of
        /// its own and hides a filled PermanentLevels.
        /// </summary>
        public List<PermanentLevelEntryDto>? ResolvePermanentLevels() => permanentLevels ?? PermanentLevels;

        public List<PendingGrantEntryDto>? ResolvePendingGrants() => pendingGrants ?? PendingGrants;

        public List<PendingGrantEntryDto>? ResolveConsumedPendingGrants() =>
            consumedPendingGrants ?? ConsumedPendingGrants;
    }

    public sealed class PermanentLevelEntryDto
    {
        public string? id,
            Id;
        public string? type,
            Type;
        public int level,
            Level;

        public string? ResolveType() => string.IsNullOrEmpty(type) ? Type : type;

        /// <summary>
        /// Zero counts as not sent, so level 0 with Level 3 gives 3. A negative level is returned
        /// as it is.
        /// </summary>
        public int ResolveLevel() => level == 0 ? Level : level;
    }

    public sealed class PendingGrantEntryDto
    {
        public string? grantId,
            GrantId;
        public string? type,
            Type;
        public int quantity,
            Quantity;

        public string? ResolveGrantId() => string.IsNullOrEmpty(grantId) ? GrantId : grantId;

        public string? ResolveType() => string.IsNullOrEmpty(type) ? Type : type;

        /// <summary>
        /// Unlike a level, a negative number falls through too: -1 with Quantity 5 gives 5.
        /// Quantity itself isn't checked, so the result can still be below 1.
        /// </summary>
        public int ResolveQuantity() => quantity < 1 ? Quantity : quantity;
    }
}
