/*
 * Names the products and tells from an id what kind of product it is. Packs are looked up in
 * FixedProducts, memberships in the current rules of UserCurrencyManager, and battle passes in a
 * fixed list of ids. The questions about packs go through CountIn and those about memberships
 * through FindMembership, where null means that the product isn't of that kind. Nothing here
 * changes any state.
 */
namespace OutGame.IAP;

/// <summary>The products that every store sells under the same names.</summary>
public sealed partial class IAPManager
{
    /// <summary>
    /// Each tier name is an alias of the name with the amount, so both give the same id.
    /// </summary>
    public const string Product_StarGem_20 = "shinecrystal_20",
        Product_StarGem_Tier1 = Product_StarGem_20;
    public const string Product_StarGem_120 = "shinecrystal_120",
        Product_StarGem_Tier2 = Product_StarGem_120;
    public const string Product_StarGem_600 = "shinecrystal_600",
        Product_StarGem_Tier3 = Product_StarGem_600;
    public const string Product_StarGem_1200 = "shinecrystal_1200",
        Product_StarGem_Tier4 = Product_StarGem_1200;
    public const string Product_StarGem_2000 = "shinecrystal_2000",
        Product_StarGem_Tier5 = Product_StarGem_2000;
    public const string Product_StarGem_5000 = "shinecrystal_5000",
        Product_StarGem_Tier6 = Product_StarGem_5000;
    public const string Product_FashionTicket_12 = FixedProducts.SkinTickets;
    public const string Product_AdRemoval = FixedProducts.AdRemoval;
    /// <summary>
    /// The membership checks below don't use these three ids: a product counts as a membership only
    /// while the rules list it.
    /// </summary>
    public const string Product_FullnessMembership = "fullness_membership_28d";
    public const string Product_GoldenGoblinMembership = "golden_goblin_membership_28d";
    public const string Product_MiningMembership = "mining_membership_28d";
    public const string Product_BattlePassPremium = "battlepass_premium";
    public const string Product_BattlePassPremiumStageClear = "battlepass_premium_stage_clear";
    public const string Product_BattlePassPremiumEquip = "battlepass_premium_equip";

    /// <summary>
    /// Built once, when the type is initialised, from the star gem packs alone; the list after it
    /// takes the packs of every item.
    /// </summary>
    public static readonly IReadOnlyList<FixedStarGemSkuDefinition> FixedStarGemSkus =
    [
        .. FixedProducts
            .Packs.Where(static pack => pack.Item == ItemIDType.StarGem)
            .Select(static pack => new FixedStarGemSkuDefinition(pack.Product, pack.Count)),
    ];
    public static readonly IReadOnlyList<string> FixedCurrencyProductIds =
    [
        .. FixedProducts.Packs.Select(static pack => pack.Product),
    ];

    /// <summary>
    /// Despite the broad name, a pack of skin tickets gives false, as only star gems are asked for.
    /// </summary>
    public static bool IsShineCrystalFixedTierInternalProductId(string id) => TryGetFixedStarGemAmount(id) is not null;

    /// <summary>The star gems in a pack. Null for any other product.</summary>
    public static int? TryGetFixedStarGemAmount(string internalProductId) =>
        CountIn(internalProductId, ItemIDType.StarGem);

    /// <summary>
    /// For any other product the amount is 0 and the answer false, so a caller needn't handle null.
    /// </summary>
    public static bool TryGetFixedFashionTicketAmount(string internalProductId, out int amount) =>
        (amount = CountIn(internalProductId, ItemIDType.SkinTicket) ?? 0) > 0;

    /// <summary>Whether it is a membership that ends, so that it can be bought anew.</summary>
    public static bool IsRenewableMembership(string product) => FindMembership(product) is { days: > 0 };

    /// <summary>
    /// Also true for a membership whose days are 0, which IsRenewableMembership turns down.
    /// </summary>
    public static bool IsMembershipProduct(string product) => FindMembership(product) is not null;

    /// <summary>
    /// A further pass has to be added to this pattern, or it won't be taken for one.
    /// </summary>
    public static bool IsBattlePassProduct(string product) =>
        product is Product_BattlePassPremium or Product_BattlePassPremiumStageClear or Product_BattlePassPremiumEquip;

    /// <summary>Whether a product can be bought even while the server's packages are read anew.</summary>
    internal static bool IsAlwaysThere(string product) =>
        FixedCurrencyProductIds.Contains(product) || IsMembershipProduct(product);

    /// <summary>
    /// Null both for an unknown product and for a pack that holds another item.
    /// </summary>
    static int? CountIn(string product, ItemIDType item) =>
        FixedProducts.Find(product) is { } pack && pack.Item == item ? pack.Count : null;

    /// <summary>
    /// Searches the rules on each call and keeps nothing, so the answer follows the rules if they
    /// are replaced.
    /// </summary>
    static Membership? FindMembership(string product) =>
        UserCurrencyManager.Rules.memberships.Find(one => one.product == product);
}
