using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static GachaManager;

/// <summary>Opens the free box. It doesn't count towards the pieces that many draws guarantee.</summary>
sealed class FreeBoxOpening(SummonCalls calls)
{
    /// <summary>
    /// Not that of paid draws. The box would take the place of one whose answer was lost, and it would cost again.
    /// </summary>
    const string Kind = "freeBox";
    const string IsReady = "ERR_FREE_GACHA_FREE_READY",
        Rests = "ERR_FREE_GACHA_COOLDOWN",
        Currency = "Currency";
    const float PatienceSeconds = 40;

    /// <summary>The refusal that means that all boxes of the day are open.</summary>
    public const string NoneLeft = "ERR_FREE_GACHA_DAILY_LIMIT";

    /// <summary>
    /// Whether a box whose answer was lost was asked for by an advertisement. Null when all were heard of. Whoever asks
    /// in the other way opens another box, and never sees what that one held.
    /// </summary>
    public static bool? UnheardViaAd => GachaPendingOpStore.FindUnanswered(Kind) is { } wish ? wish == $"{true}" : null;

    static DailyFreeBoxes Boxes => ShopManager.Instance.Box;

    /// <summary>
    /// Opens the box. The caller tells the player why it stays shut. That also holds when the answer takes too long;
    /// rewards that come later are shown by themselves.
    /// </summary>
    public async Task<Contents> Open(bool viaAd)
    {
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        Task<Contents> opened = OpenNow(viaAd);
        using var end = new CancellationTokenSource();
        Task first = await Task.WhenAny(
            opened,
            Task.Delay(TimeSpan.FromSeconds(PatienceSeconds), Game.Current.Clock, end.Token)
        );
        await end.CancelAsync();
        if (first != opened)
        {
            Log.Warning($"[summons] the free box took longer than {PatienceSeconds} s; it still comes");
            ShowLate(opened).Watch("opening the free box");
            return new(Rewards: null, Refusal: null);
        }
        return await opened;
    }

    /// <summary>Opens the box, or tells the player why it stays shut. Null then.</summary>
    public async Task<List<RewardPopup.RewardItemData>?> OpenOrTell(bool viaAd)
    {
        Contents contents = await Open(viaAd);
        // Two refusals mean the same to him: he has opened it elsewhere.
        if (contents.Rewards is null)
            Refusals.Tell(contents.Refusal == NoneLeft ? Rests : contents.Refusal);
        return contents.Rewards;
    }

    public async Task<List<EquipmentItem>?> OpenForEquipment() =>
        await OpenOrTell(viaAd: false) is { } rewards
            ? [.. rewards.Select(static reward => SummonCalls.PieceOf((int)reward.itemType)).OfType<EquipmentItem>()]
            : null;

    static async Task ShowLate(Task<Contents> opened)
    {
        Contents contents = await opened;
        if (contents.Rewards is { Count: > 0 } rewards)
            PopupCanvasManager.Instance.OpenRewardPopup(rewards);
    }

    async Task<Contents> OpenNow(bool viaAd)
    {
        ServerAnswer<GachaRollResponse> told = await Ask(viaAd);
        // The waiting time has ended while the advertisement ran, so the box is free now.
        if (viaAd && told.Said is { ok: false, error: IsReady })
            told = await Ask(viaAd: false);
        if (told.Said is not { } answer)
            return new(Rewards: null, told.Refused);
        SummonCalls.TakeStones(answer.remainingGem, told.Asked, answer.idempotent);
        if (!answer.ok || answer.results.Count == 0)
        {
            // The player may have opened the box on another device.
            await Boxes.Read();
            return new(Rewards: null, answer.error);
        }
        SummonCalls.TakeEquipment(answer.equipment, told.Asked, answer.idempotent);
        List<RewardPopup.RewardItemData> rewards = [.. answer.results.Select(RewardOf)];
        SummonCalls.ReadCounts(rewards);
        SaveLoadDataManager.Instance.SaveAccountSoon();
        Boxes.Doubt();
        Boxes.Read().Watch("asking when the free box opens next");
        return new(rewards, Refusal: null);
    }

    static RewardPopup.RewardItemData RewardOf(GachaResultEntryFb line)
    {
        int amount = Math.Max(1, line.amount);
        if (IsCurrency(line) || line.itemId < 1)
            return new(ItemManager.CanonicalToItemIDType(line.rewardKey), amount);
        return new((ItemIDType)line.itemId, SummonCalls.PieceOf(line.itemId) is null ? amount : 1);
    }

    Task<ServerAnswer<GachaRollResponse>> Ask(bool viaAd)
    {
        string player = AuthRuntimeContext.Uid;
        var request = new GachaRollRequest
        {
            count = 1,
            category = "general",
            isFree = true,
            viaAd = viaAd,
        };
        return calls.Draw(
            new(Kind, $"{viaAd}"),
            key =>
            {
                request.idempotencyKey = key;
                return BackendClients.Gacha.RollAsync(request, CancellationToken.None);
            },
            showLoading: false,
            seen: opened =>
                DailyQuestManager.Instance.ReportConfirmedProgress(
                    DailyQuestType.EquipmentGacha,
                    opened.results.Count(static line => !IsCurrency(line)),
                    player
                )
        );
    }

    static bool IsCurrency(GachaResultEntryFb line) =>
        line.rewardType.Equals(Currency, StringComparison.OrdinalIgnoreCase);

    /// <param name="Rewards">Null when the box stayed shut.</param>
    /// <param name="Refusal">The server's reason for that; null without an answer.</param>
    public sealed record Contents(List<RewardPopup.RewardItemData>? Rewards, string? Refusal);
}
