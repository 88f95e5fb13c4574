using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Gifts of the panel to the account. They come from the server, which gives them only to accounts that it knows as
/// developers. Each press is a gift of its own, and the foot of the panel says what has become of it.
/// </summary>
public static class CheatGifts
{
    public const string Reason = "cheat";

    public static void CheatGrantPermanent(ItemIDType item, int amount)
    {
        if (amount < 1)
            return;
        if (item == HeroRecords.FragmentOf(LocalHeroes.NeverFromServer))
            LocalHeroes.CheatGrantCharacterFragmentLocal(LocalHeroes.NeverFromServer, amount);
        else if (item == ItemIDType.PassExp)
            CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Get("cheat.gift.no_pass_exp"));
        else if (item == ItemIDType.SilverCoin && StageManager.Instance.IsInCampMode)
            CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Get("cheat.gift.only_in_run"));
        else
            Give(ExchangeGoods.NameOf(item), amount, () => Grant(item, amount));
    }

    public static void CheatGrantSatiety(int amount)
    {
        if (amount > 0)
            Give(Game.Of<Texts>().Get("cheat.satiety"), amount, async () =>
                Of(await UserCurrencyManager.Instance.Stamina.Add(amount, Reason, showLoading: false))
            );
    }

    /// <summary>A new key for each press, or the server would take the second gift for the first.</summary>
    /// <param name="tag">What is given.</param>
    public static string GenerateCheatIdempotencyKey(string tag) =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"cheat:{tag}:{Game.Current.Clock.GetUtcNow().UtcTicks}:{Guid.NewGuid():N}"
        );

    /// <param name="what">What the panel calls it.</param>
    internal static void Give(string what, int amount, Func<Task<GiftOutcome>> give) =>
        Tell(what, amount, give).Watch("a gift of the developer panel");

    internal static GiftOutcome Of(bool isGiven) => isGiven ? GiftOutcome.Given : GiftOutcome.Unanswered;

    /// <summary>
    /// Waits for the server's word on a gift that this device has given already. A refused gift is taken back at once.
    /// </summary>
    /// <param name="isMeant">Finds the message that tells the server of it.</param>
    internal static async Task<GiftOutcome> Follow(Predicate<QueueItem> isMeant)
    {
        // The server isn't told of everything. Gold of a run, for instance, stays on this device.
        if (
            DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).LastOrDefault(one => isMeant(one))
            is not { } told
        )
            return GiftOutcome.Given;
        await DurableOutboundQueue.FinishFlushAsync(told.uid);
        if (told.lastError.Length == 0)
            return DurableOutboundQueue.IsStillQueued(told) ? GiftOutcome.Waits : GiftOutcome.Given;
        if (DurableOutboundQueue.RemoveWhere(told.uid, one => one == told) > 0)
            await Messages.Of(told).Undo(told);
        return GiftOutcome.Refused;
    }

    internal static async Task<GiftOutcome> Grant(ItemIDType item, int amount)
    {
        string key = GenerateCheatIdempotencyKey($"{item}");
        return await ItemManager.GrantRewardAsync(item, amount, Reason, key)
            ? await Follow(told => told.idempotencyKey == key)
            : GiftOutcome.Unanswered;
    }

    static async Task Tell(string what, int amount, Func<Task<GiftOutcome>> give)
    {
        Say("cheat.gift.asked");
        Say(
            await give() switch
            {
                GiftOutcome.Given => "cheat.gift.given",
                GiftOutcome.Waits => "cheat.gift.waits",
                GiftOutcome.Refused => "cheat.gift.refused",
                _ => "cheat.gift.unanswered",
            }
        );

        void Say(string text) => CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Format(text, what, amount));
    }
}
