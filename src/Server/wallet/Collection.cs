/*
 * Answers requests about the account's collected items and karma shop purchases. Item counts are
 * in the Purse, while permanent levels and grants waiting for a run are in KarmaPurchases. The
 * methods check the request, change one of the two, and then build the answer with Tell, which
 * reads both afresh. So Tell has to come after the change, or the game would be shown old values.
 * An empty error means success.
 */
using System.Text.RegularExpressions;

namespace Server;

/// <summary>
/// Items that the account collects, and purchases from the karma shop: permanent levels of stats, and items for the
/// next run.
/// </summary>
static partial class Collection
{
    /// <summary>
    /// NotDone also answers a change of zero and a fragment count that doesn't make whole boxes,
    /// not just a balance that is too low.
    /// </summary>
    const string NotDone = "ERR_NOT_ENOUGH_CURRENCY",
        NotKnown = "ERR_INVALID_FIELD",
        TooMuch = "ERR_LIMIT_REACHED";
    /// <summary>
    /// Both keep the stored record small: at most 64 grants wait at a time, with ids of at most 100
    /// characters.
    /// </summary>
    const int MostGrants = 64,
        LongestId = 100;

    /// <summary>
    /// These names serve twice: as the fields that a request may change, and as field names in the
    /// response, which Tell looks up by reflection. An item added to the collection therefore needs
    /// a field of exactly that name in WalletPersistentStateResponse, or Tell fails with a null
    /// reference.
    /// </summary>
    public static readonly IReadOnlyList<string> Fields =
    [
        .. AccountItems.In(ItemPlace.Collection).Select(static known => known.Name),
    ];

    [Function("walletGetPersistentState")]
    static WalletPersistentStateResponse Get(Account account) => Tell<WalletPersistentStateResponse>(account);

    /// <summary>
    /// Adds or takes a collected item. A repeated request is answered by Get with the current
    /// state, so the change isn't made twice.
    /// </summary>
    [Function("gameWalletMutatePersistentCurrency", Again = nameof(Get))]
    static WalletPersistentStateResponse Change(Account account, WalletMutatePersistentCurrencyRequest asked)
    {
        // The purse also holds currencies and keys under their names. This check keeps them from
        // being changed through this request.
        if (!Fields.Contains(asked.field))
            return Tell<WalletPersistentStateResponse>(account, NotKnown);
        bool isDone = asked.delta != 0 && Purse.TryChange(account, asked.field, asked.delta, asked.reason);
        return Tell<WalletPersistentStateResponse>(account, isDone ? "" : NotDone);
    }

    [Function("walletConvertEquipmentFragments")]
    static WalletConvertEquipmentFragmentsResponse Convert(
        Account account,
        WalletConvertEquipmentFragmentsRequest asked
    )
    {
        // The pattern accepts five kinds of fragments, and its group holds the grade that names
        // the box below.
        if (Fragments().Match(asked.field) is not { Success: true } found)
            return Tell<WalletConvertEquipmentFragmentsResponse>(account, NotKnown);
        int forBox = account.Economy.fragmentsForBox,
            boxes = asked.consumeCount / forBox;
        // If a box took 10 fragments, 30 would give 3 boxes, while 5 and 35 would be refused.
        // Negative counts fail the first test, so the purse is never asked to add fragments here.
        // TryChange has to be last, because it already takes them.
        if (
            boxes < 1
            || asked.consumeCount % forBox != 0
            || !Purse.TryChange(account, asked.field, -asked.consumeCount, asked.reason)
        )
            return Tell<WalletConvertEquipmentFragmentsResponse>(account, NotDone);
        // For example, "equipmentFragmentRare" becomes "unknown_equipment_rare".
        string item = "unknown_equipment_" + found.Groups[1].Value.ToLowerInvariant();
        Inventory.Of(account).Add(item, boxes);
        WalletConvertEquipmentFragmentsResponse answer = Tell<WalletConvertEquipmentFragmentsResponse>(account);
        answer.grantedUnknownEquipmentItemId = item;
        answer.grantedCount = boxes;
        return answer;
    }

    [Function("walletSetPermanentLevel")]
    static WalletPersistentStateResponse Raise(Account account, WalletSetPermanentLevelRequest asked)
    {
        if (Requests.Named<KarmaShopStatType>(asked.permanentType) is null or KarmaShopStatType.None)
            return Tell<WalletPersistentStateResponse>(account, NotKnown);
        KarmaPurchases bought = account.Get<KarmaPurchases>();
        string name = asked.permanentType;
        // Permanent levels are only sold in the shop's tutorial, so their total is limited.
        int before = bought.levels.GetValueOrDefault(name);
        // The request names the new level, not the step, and a level can't go down. With levels 2
        // and 3 and a limit of 10, the first may rise to 7, since 3 > 10 - 7 is false, but not to
        // 8. Subtracting the level from the limit, instead of adding it to the sum, keeps a huge
        // level from overflowing.
        if (asked.level < before || bought.levels.Values.Sum() - before > account.Economy.permanentLevels - asked.level)
            return Tell<WalletPersistentStateResponse>(account, TooMuch);
        bought.levels[name] = asked.level;
        return Tell<WalletPersistentStateResponse>(account);
    }

    [Function("walletAppendPendingGrant", "grantId", Again = nameof(Get))]
    static WalletPersistentStateResponse Append(Account account, WalletAppendPendingGrantRequest asked)
    {
        KarmaPurchases bought = account.Get<KarmaPurchases>();
        bool isKnown =
            Requests.Named<KarmaShopConsumableType>(asked.grantType) is not (null or KarmaShopConsumableType.None);
        if (!isKnown || asked.grantId.Length is 0 or > LongestId)
            return Tell<WalletPersistentStateResponse>(account, NotKnown);
        // TryTake comes last because it counts the gain when it succeeds. A full list or a
        // quantity below 1 then uses up nothing of what the rules allow.
        if (
            bought.grants.Count >= MostGrants
            || asked.quantity < 1
            || !Gains.TryTake(account, asked.grantType, asked.quantity, "karma_shop")
        )
            return Tell<WalletPersistentStateResponse>(account, TooMuch);
        bought.grants.Add(
            new()
            {
                grantId = asked.grantId,
                type = asked.grantType,
                quantity = asked.quantity,
            }
        );
        return Tell<WalletPersistentStateResponse>(account);
    }

    [Function("walletConsumePendingGrants", Again = nameof(ConsumeAgain))]
    static WalletPersistentStateResponse Consume(Account account, WalletConsumePendingGrantsRequest asked)
    {
        KarmaPurchases bought = account.Get<KarmaPurchases>();
        // The old list goes into the answer, so it is replaced by a new one. Clearing it would
        // empty the answer's list too.
        List<WalletPendingGrantEntry> taken = bought.grants;
        bought.grants = [];
        WalletPersistentStateResponse answer = Tell<WalletPersistentStateResponse>(account);
        answer.consumedPendingGrants = taken;
        return answer;
    }

    /// <summary>A repeated answer still lists the items for the run. Everything else in it is current.</summary>
    static WalletPersistentStateResponse ConsumeAgain(Account account, WalletPersistentStateResponse first)
    {
        // Takes just the handed-out grants from the first answer and leaves the stored ones alone,
        // so grants added since then keep waiting for the next request.
        WalletPersistentStateResponse answer = Tell<WalletPersistentStateResponse>(account);
        answer.consumedPendingGrants = first.consumedPendingGrants;
        return answer;
    }

    /// <summary>
    /// Builds the full state for an answer, also for a refusal. T lets Convert get its larger
    /// response type with the shared fields already filled in.
    /// </summary>
    static T Tell<T>(Account account, string error = "")
        where T : WalletPersistentStateResponse, new()
    {
        Purse purse = Purse.Of(account);
        KarmaPurchases bought = account.Get<KarmaPurchases>();
        var answer = new T
        {
            ok = error.Length == 0,
            error = error,
            shineCrystals = purse[Purse.StarGem],
            permanentLevels =
            [
                .. bought.levels.Select(stat => new WalletPermanentLevelEntry
                {
                    id = stat.Key,
                    type = stat.Key,
                    level = stat.Value,
                }),
            ],
            pendingGrants = [.. bought.grants],
            consumedPendingGrants = [],
        };
        // The answer has a field with the same name for each of them.
        foreach (string field in Fields)
            typeof(WalletPersistentStateResponse).GetField(field)!.SetValue(answer, purse[field]);
        return answer;
    }

    /// <summary>
    /// Unlike $, \z doesn't accept a line break at the end, so a match is exactly one of the five
    /// names.
    /// </summary>
    [GeneratedRegex(@"^equipmentFragment(Normal|Advanced|Rare|Epic|Legend)\z")]
    private static partial Regex Fragments();
}

/// <summary>The account's purchases from the karma shop.</summary>
sealed class KarmaPurchases
{
    /// <summary>
    /// The highest level bought so far, by the stat's name as the request spelled it. Raise limits
    /// the sum of them.
    /// </summary>
    public Dictionary<string, int> levels = [];
    public List<WalletPendingGrantEntry> grants = [];
}
