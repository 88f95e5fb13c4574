using System.Globalization;
using OutGame.Backend;

/// <summary>
/// The coins of the border, as the server last confirmed them. Answers can overtake each other, so each number has a
/// <see cref="Generation"/>: a season that was asked for before a newer confirmation must not bring the old number
/// back.
/// </summary>
sealed class RaidCoins(BorderBlockadeService raid)
{
    readonly Dictionary<string, (int Count, long Generation)> _confirmed = [];

    /// <summary>
    /// For each kind of coin, <see cref="BorderBlockadeService.Stacks"/> at the time when it was last written into the
    /// bag.
    /// </summary>
    readonly Dictionary<string, long> _restored = [];

    /// <summary>Grows with each confirmed number, and so tells which of two is newer.</summary>
    public long Generation { get; private set; }

    public void Confirm(string itemId, string? accountId, int count)
    {
        string name = NameOf(itemId, accountId);
        if (name.Length == 0)
            return;
        int coins = Math.Max(0, count);
        _confirmed[name] = (coins, ++Generation);
        if (string.IsNullOrWhiteSpace(accountId))
            _restored[name] = BorderBlockadeService.Stacks;
        foreach (BorderBlockadeSeasonStatus season in raid.Overview.Peek(allowStale: true)?.seasons ?? [])
            if (NameOf(season) == name)
                season.rewardBalance = coins;
    }

    /// <summary>Corrects the numbers in an answer of the server, where a newer one was confirmed meanwhile.</summary>
    /// <param name="asked">The <see cref="Generation"/> at the time of the question.</param>
    public void Reconcile(List<BorderBlockadeSeasonStatus> seasons, long asked)
    {
        foreach (BorderBlockadeSeasonStatus season in seasons)
        {
            string name = NameOf(season);
            if (!_confirmed.TryGetValue(name, out (int Count, long Generation) known))
                continue;
            if (known.Generation > asked)
                season.rewardBalance = known.Count;
            else
                _confirmed[name] = known with { Count = Math.Max(0, season.rewardBalance) };
        }
    }

    /// <summary>Writes the coins of the seasons into the player's bag.</summary>
    public void TakeOver(List<BorderBlockadeSeasonStatus> seasons, RewardSettlement.ReadTicket asked)
    {
        foreach (BorderBlockadeSeasonStatus season in seasons)
            if (ItemOf(season.rewardItemId, season.currencyAccountId) is not null)
                Write(season.rewardItemId, season.rewardBalance, asked);
    }

    /// <summary>Takes over a number that the server has just confirmed, also into the player's bag.</summary>
    public void TakeOver(string itemId, string accountId, int count)
    {
        Confirm(itemId, accountId, count);
        if (ItemOf(itemId, accountId) is not null)
            Write(itemId, count, RewardSettlement.CaptureReadTicket());
    }

    /// <summary>Puts the coins back into the bag if the beginning of a run has emptied it.</summary>
    public void RestoreInBag(List<BorderBlockadeSeasonStatus> seasons)
    {
        long stacks = BorderBlockadeService.Stacks;
        foreach (BorderBlockadeSeasonStatus season in seasons)
        {
            string name = NameOf(season);
            if (
                ItemOf(season.rewardItemId, season.currencyAccountId) is not { } coin
                || _restored.GetValueOrDefault(name) == stacks
            )
                continue;
            _restored[name] = stacks;
            if (ItemManager.Instance.GetItemCount(coin) < season.rewardBalance)
                Write(season.rewardItemId, season.rewardBalance, RewardSettlement.CaptureReadTicket());
        }
    }

    public void Forget()
    {
        _confirmed.Clear();
        _restored.Clear();
    }

    /// <summary>The item that a season's coins are in the player's bag. Null if they are kept apart.</summary>
    public static ItemIDType? ItemOf(string? itemId, string? accountId) =>
        string.IsNullOrWhiteSpace(accountId)
        && int.TryParse(itemId, NumberStyles.None, CultureInfo.InvariantCulture, out int id)
            ? (ItemIDType)id
            : null;

    static string NameOf(BorderBlockadeSeasonStatus season) => NameOf(season.rewardItemId, season.currencyAccountId);

    static string NameOf(string itemId, string? accountId) =>
        !string.IsNullOrWhiteSpace(accountId) ? "acct:" + accountId.Trim() : itemId.Trim();

    static void Write(string itemId, int count, RewardSettlement.ReadTicket asked) =>
        PersistentItemManager.Instance.ApplyInventoryResponse(
            new() { entries = [new() { itemId = itemId, count = Math.Max(0, count) }] },
            asked
        );
}
