using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static GachaManager;

/// <summary>Opens the box that costs nothing. It counts for none of what many draws promise.</summary>
sealed class FreeBoxOpening(SummonCalls calls)
{
    const string IsReady = "ERR_FREE_GACHA_FREE_READY",
        Rests = "ERR_FREE_GACHA_COOLDOWN",
        NoneLeft = "ERR_FREE_GACHA_DAILY_LIMIT",
        Currency = "Currency";
    const float WheelAfterSeconds = 0.35f,
        PatienceSeconds = 40;

    /// <summary>
    /// Opens the box. Null when it stays shut, or the answer takes too long; rewards that come later are shown by
    /// themselves.
    /// </summary>
    public async Task<List<RewardPopup.RewardItemData>?> Open(bool viaAd)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        using var wait = new SlowWait(WheelAfterSeconds);
        Task<(List<RewardPopup.RewardItemData>? Rewards, string? Refused)> opened = OpenNow(viaAd, asked);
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
            SummonCalls.TellFailure(reason: null);
            return null;
        }
        (List<RewardPopup.RewardItemData>? rewards, string? refused) = await opened;
        if (rewards is null)
            SummonCalls.TellFailure(refused);
        return rewards;
    }

    public async Task<List<EquipmentItem>?> OpenForEquipment() =>
        await Open(viaAd: false) is { } rewards
            ? [.. rewards.Select(static reward => SummonCalls.PieceOf((int)reward.itemType)).OfType<EquipmentItem>()]
            : null;

    /// <summary>
    /// Reads when the box opens next. Null without an answer. The counts of what many draws promise come into the save.
    /// </summary>
    public static async Task<FreeGachaStatusDto?> ReadStatus()
    {
        ServerAnswer<GachaFreeStatusResponse> answer = await BackendClient.Ask(
            BackendClients.Gacha.GetFreeStatusAsync(forceRefresh: false, CancellationToken.None)
        );
        if (answer.Said is not { } told)
            return null;
        var status = new FreeGachaStatusDto
        {
            LastFreeGachaTimeTicks =
                told.lastFreeGachaAtMs < 1
                    ? 0
                    : DateTimeOffset.FromUnixTimeMilliseconds(told.lastFreeGachaAtMs).UtcTicks,
            RemainingSeconds = Math.Max(0, (told.nextFreeAvailableAtMs - DailyResetPolicy.NowUtcMs) / 1000.0),
            CooldownSeconds =
                told.cooldownSeconds > 0
                    ? told.cooldownSeconds
                    : (int)Math.Max(0, (told.nextFreeAvailableAtMs - told.lastFreeGachaAtMs) / 1000),
            OpensUsedToday = Math.Max(0, told.opensUsedToday),
            OpensRemainingToday = told.opensRemainingToday,
            EquipmentPityCount = told.equipmentPityCount,
            EquipmentPityTarget = told.equipmentPityTarget < 1 ? SummonCalls.Odds.sureAfter : told.equipmentPityTarget,
            EquipmentPickupEventCount = told.equipmentPickupEventCount,
            EquipmentPickupEventTarget =
                told.equipmentPickupEventTarget < 1 ? SummonCalls.Odds.choiceAfter : told.equipmentPickupEventTarget,
            EquipmentPaidRollLifetimeCount = told.equipmentPaidRollLifetimeCount,
        };
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.ApplyEquipmentGachaPityServerCache(status.EquipmentPityCount, status.EquipmentPityTarget, save: false);
        save.ApplyEquipmentGachaPickupEventServerCache(
            status.EquipmentPickupEventCount,
            status.EquipmentPickupEventTarget,
            save: false
        );
        save.ApplyEquipmentPaidRollLifetimeCountServerCache(status.EquipmentPaidRollLifetimeCount, save: false);
        PassService.InvalidateCachesForEquipmentDrawProgress();
        return status;
    }

    static async Task ShowLate(Task<(List<RewardPopup.RewardItemData>? Rewards, string? Refused)> opened)
    {
        (List<RewardPopup.RewardItemData>? rewards, _) = await opened;
        if (rewards is { Count: > 0 })
            PopupCanvasManager.Instance.OpenRewardPopup(rewards);
    }

    async Task<(List<RewardPopup.RewardItemData>? Rewards, string? Refused)> OpenNow(
        bool viaAd,
        RewardSettlement.ReadTicket asked
    )
    {
        GachaRollResponse? answer = await Ask(viaAd);
        // The waiting time has ended while the advertisement ran, so the box is free now.
        if (viaAd && answer is { ok: false, error: IsReady })
            answer = await Ask(viaAd: false);
        if (answer is null)
            return default;
        SummonCalls.TakeStones(answer.remainingGem, asked, answer.idempotent);
        if (!answer.ok || answer.results.Count == 0)
        {
            // The player may have opened the box on another device, so its contents may lie in his bag already.
            await Task.WhenAll(ShopManager.Instance.RefreshFreeGachaStatusAsync(), SummonCalls.ReadEquipment());
            // Either refusal tells the player that it was opened elsewhere.
            return (null, answer.error == NoneLeft ? Rests : answer.error);
        }
        SummonCalls.TakeEquipment(answer.equipment, asked, answer.idempotent);
        if (answer.results.Exists(IsCurrency))
            RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Wallet);
        SaveLoadDataManager.Instance.SaveAccountSoon();
        ShopManager shop = ShopManager.Instance;
        shop.MarkFreeGachaStatusDirty();
        shop.RefreshFreeGachaStatusAsync().Watch("asking when the free box opens next");
        return ([.. answer.results.Select(RewardOf)], null);
    }

    static RewardPopup.RewardItemData RewardOf(GachaResultEntryFb line)
    {
        int amount = Math.Max(1, line.amount);
        if (IsCurrency(line) || line.itemId < 1)
            return new(ItemManager.CanonicalToItemIDType(line.rewardKey), amount);
        return new((ItemIDType)line.itemId, SummonCalls.PieceOf(line.itemId) is null ? amount : 1);
    }

    Task<GachaRollResponse?> Ask(bool viaAd)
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
            new(EquipmentDraws.Kind, EquipmentDraws.WishOf(request)),
            key =>
            {
                request.idempotencyKey = key;
                return BackendClients.Gacha.RollAsync(request, CancellationToken.None);
            },
            paidWith: null,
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
}
