using Engine;
using OutGame.Auth;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Sends what waits, one after the other in the order in which it was put there, and settles each by its answer. How
/// each kind is told stands in `calls`.
/// </summary>
public sealed class OutboundFlush
{
    const int MostTries = 10,
        SilenceMilliseconds = 30_000,
        AppCheckMilliseconds = 8000,
        LongestPauseMilliseconds = 60_000,
        MostSilences = 5;

    /// <summary>By the number of failures.</summary>
    static readonly IReadOnlyList<int> _pauseMilliseconds = [1000, 2000, 4000, 8000, 30_000, LongestPauseMilliseconds];

    readonly OutboundQueue _queue = Game.Own<OutboundQueue>();
    readonly ServerConnection _connection = Game.Of<ServerConnection>();
    bool _isAskedAgain;
    QueueItem? _unanswered;
    long _answersBefore;
    int _silences;
    (string Uid, TimeSpan Until) _appCheck = ("", TimeSpan.Zero);

    public bool IsRunning { get; private set; }

    public bool IsPausedForAppCheck(string uid) =>
        uid == _appCheck.Uid && Game.Current.Clock.SinceStart < _appCheck.Until;

    /// <summary>
    /// The device's clock may have been set back by a year, and nothing waits longer than the longest pause.
    /// </summary>
    public static bool IsDue(QueueItem item) =>
        item.nextAttemptUnixMs - NowUnixMs() is <= 0 or > LongestPauseMilliseconds;

    public bool HasDue(string uid) => !IsRunning && !_queue.IsEmpty && Choose(uid).Count > 0;

    public async Task Run(string? uid, CancellationToken ct)
    {
        _isAskedAgain = true;
        if (IsRunning)
            return;
        IsRunning = true;
        try
        {
            while (_isAskedAgain && !ct.IsCancellationRequested)
            {
                _isAskedAgain = false;
                await _queue.PersistNew().WaitAsync(ct);
                await Send(Choose(uid), ct);
            }
        }
        finally
        {
            IsRunning = false;
        }
    }

    /// <summary>
    /// What can be sent now. An unsent stamina spend holds back all behind it, since a run stands on it.
    /// </summary>
    List<QueueItem> Choose(string? uid)
    {
        var ready = new List<QueueItem>();
        if (string.IsNullOrEmpty(uid) || IsPausedForAppCheck(uid) || IsLineCut(uid))
            return ready;
        bool isClearUntold = false;
        foreach (QueueItem item in _queue.Kept)
        {
            if (item.uid != uid || item.retrySuspended)
                continue;
            // The server may put the clear off, and without it the next stage is locked.
            if (item.type == QueueItemType.WalletSpendSatiety && isClearUntold)
                break;
            isClearUntold |= item.type == QueueItemType.RunConfirmClear;
            if (item == _unanswered || IsDue(item))
                ready.Add(item);
            else if (item.type == QueueItemType.WalletSpendSatiety)
                break;
        }
        return ready;
    }

    /// <summary>
    /// Nothing overtakes an item that got no reply, until it is due again or the server has answered somebody else.
    /// </summary>
    bool IsLineCut(string uid) =>
        _unanswered is { } item
        && item.uid == uid
        && _queue.Has(item)
        && !IsDue(item)
        && _connection.Answers == _answersBefore;

    async Task Send(List<QueueItem> ready, CancellationToken ct)
    {
        foreach (QueueItem item in ready)
        {
            if (ct.IsCancellationRequested)
                return;
            // Taken back, or settled by somebody else's answer.
            if (!_queue.Has(item))
                continue;
            ExecuteResult result = await TryExecuteAsync(item, ct);
            bool isGivenUp = Settle(item, result);
            if (isGivenUp && result == ExecuteResult.Rejected && item.type == QueueItemType.WalletSpendSatiety)
                await RefusedCalls.HandleRejectedWalletSpendSatietyAsync(item, ct);
            else if (isGivenUp)
                await RefusedCalls.SettleDeadLetterAsync(item, ct);
            // The payment of the next run has waited for it.
            if (item.type == QueueItemType.RunConfirmClear && !_queue.Has(item))
                _isAskedAgain = true;
            bool isLineCut = result == ExecuteResult.NoReply && !IsOnlyThisSilent(item);
            if (
                isLineCut
                || result is ExecuteResult.Deferred or ExecuteResult.AppCheckDeferred
                || result != ExecuteResult.Success && item.type == QueueItemType.WalletSpendSatiety
            )
                return;
        }
    }

    /// <summary>Only a cancellation gets out.</summary>
    public static async Task<ExecuteResult> TryExecuteAsync(QueueItem item, CancellationToken ct)
    {
        string uid = AuthRuntimeContext.Uid;
        if (string.IsNullOrEmpty(item.uid) || item.uid != uid)
        {
            Log.Warning(
                $"[DurableOutboundQueue] execution deferred after account boundary "
                    + $"item_uid_suffix={UidSuffix(item.uid)} auth_uid_suffix={UidSuffix(uid)}"
            );
            return ExecuteResult.Deferred;
        }
        UntoldChanges.MarkSent(item);
        try
        {
            return await Tell(item, ct);
        }
        catch (BackendApiException refusal)
        {
            return Judge(item, refusal);
        }
        // Not from the mine: a blow that may have been counted is always told again.
        catch (OperationCanceledException) when (ct.IsCancellationRequested && !IsOfMine(item))
        {
            throw;
        }
        catch (BackendCallException problem) when (!problem.IsAnswered)
        {
            return Fail(item, problem, ExecuteResult.NoReply);
        }
        // Read again, it would say the same.
        catch (WireJsonException problem)
        {
            return Fail(item, problem, ExecuteResult.DeadLetter);
        }
        catch (Exception problem)
        {
            return Fail(item, problem, ExecuteResult.Retry);
        }
    }

    static Task<ExecuteResult> Tell(QueueItem item, CancellationToken ct)
    {
        return item.type switch
        {
            QueueItemType.RunRecordDeath => With<RunRecordDeathPayload>(RunEndCalls.Death),
            QueueItemType.RunRecordClear => With<RunRecordClearPayload>(RunCalls.Clear),
            QueueItemType.ProgressRecordChapterClear => With<ProgressChapterClearPayload>(RunCalls.ChapterClear),
            QueueItemType.RunConfirmClear => With<RunConfirmClearPayload>(RunEndCalls.ConfirmClear),
            QueueItemType.WalletMutateCurrency => With<WalletMutateCurrencyPayload>(WalletCalls.Currency),
            QueueItemType.WalletSpendSatiety => With<WalletSpendSatietyPayload>(RunPayment.Pay),
            QueueItemType.WalletAddSatiety => With<WalletAddSatietyPayload>(WalletCalls.Satiety),
            QueueItemType.WalletSpendKey or QueueItemType.WalletAddKey => With<WalletKeyMutationPayload>(
                WalletCalls.Key
            ),
            QueueItemType.WalletUseReviveAd => WalletCalls.ReviveAd(item, ct),
            QueueItemType.InventoryGrantItems => With<InventoryGrantPayload>(CollectionCalls.Items),
            QueueItemType.BlessSetUnlock => With<BlessSetUnlockPayload>(CollectionCalls.Blessing),
            QueueItemType.AstraUpgradeStat => With<AstraUpgradeStatPayload>(CollectionCalls.Astra),
            QueueItemType.RunBeginEventAttempt => With<RunBeginEventAttemptPayload>(RunCalls.EventAttempt),
            QueueItemType.QuestClaimMilestone => With<QuestClaimMilestonePayload>(ClaimCalls.QuestMilestone),
            QueueItemType.QuestClaimSingle => With<QuestClaimSinglePayload>(ClaimCalls.Quest),
            QueueItemType.QuestClaimAll => With<QuestClaimAllPayload>(ClaimCalls.AllQuests),
            QueueItemType.MailClaimSingle => With<MailClaimSinglePayload>(ClaimCalls.Mail),
            QueueItemType.PassClaimAll => With<PassClaimAllPayload>(ClaimCalls.Pass),
            QueueItemType.AchievementClaim => With<AchievementClaimPayload>(ClaimCalls.Achievement),
            QueueItemType.MembershipClaimStarGem => With<MembershipClaimStarGemPayload>(ClaimCalls.MembershipGems),
            QueueItemType.DailyGiftClaim => With<DailyGiftClaimPayload>(ClaimCalls.DailyGift),
            QueueItemType.WalletMutatePersistentCurrency => With<WalletMutatePersistentCurrencyPayload>(
                CollectionCalls.Collected
            ),
            QueueItemType.ShopExecuteExchange => With<ShopExecuteExchangePayload>(ClaimCalls.Exchange),
            QueueItemType.RunSubmitSessionReport => With<RunSubmitSessionReportPayload>(RunCalls.Report),
            QueueItemType.CampaignClaimStarRewards => With<CampaignClaimStarRewardsPayload>(ClaimCalls.CampaignStars),
            QueueItemType.CampaignRecordDeath => With<CampaignRecordDeathPayload>(RunEndCalls.CampaignDeath),
            QueueItemType.SweepTicketClaimPackageDailySupply => ClaimCalls.SweepTickets(item, ct),
            QueueItemType.StoneHiddenMineSpendPickaxe => With<StoneHiddenMineSpendPickaxePayload>(StoneCalls.Pickaxe),
            QueueItemType.StoneHiddenMineClearFloor => With<StoneHiddenMineClearFloorPayload>(StoneCalls.MineFloor),
            QueueItemType.StoneAdd => With<StoneAddPayload>(StoneCalls.Add),
            QueueItemType.HeroDictionaryClaim => With<HeroDictionaryClaimPayload>(CodexCalls.Claim),
            QueueItemType.BorderBlockadeSubmitRun => RaidCalls.Submit(item, ct),
            _ => Unknown(),
        };

        Task<ExecuteResult> With<T>(Func<QueueItem, T, CancellationToken, Task<ExecuteResult>> send)
            where T : class =>
            Game.Own<WireJson>().Read<T>(item.payloadJson) is { } payload
                ? send(item, payload, ct)
                : Task.FromResult(ExecuteResult.DeadLetter);

        Task<ExecuteResult> Unknown()
        {
            Log.Warning($"[DurableOutboundQueue] unknown item type={(int)item.type}");
            return Task.FromResult(ExecuteResult.DeadLetter);
        }
    }

    /// <summary>What the server's refusal means for the item. The first that fits counts.</summary>
    static ExecuteResult Judge(QueueItem item, BackendApiException refusal)
    {
        ExecuteResult result =
            refusal.Code == "APP_CHECK_REQUIRED" ? ExecuteResult.AppCheckDeferred
            : item.type == QueueItemType.BorderBlockadeSubmitRun ? RaidCalls.Judge(item, refusal, refusal.IsForGood)
            : refusal.Code == "INTERNAL" || refusal.IsAuthError ? ExecuteResult.Failed
            : item.type == QueueItemType.WalletSpendSatiety
                ? RunPayment.IsRefusedForGood(refusal, refusal.IsForGood) ? ExecuteResult.Rejected
                    : ExecuteResult.Retry
            : item.type == QueueItemType.ShopExecuteExchange && ClaimCalls.IsExchangeRefused(refusal)
                ? ExecuteResult.DeadLetter
            : item.type == QueueItemType.HeroDictionaryClaim && CodexCalls.IsRefused(refusal) ? ExecuteResult.Rejected
            : refusal.IsForGood && !IsOfMine(item) ? ExecuteResult.DeadLetter
            : ExecuteResult.Retry;
        if (result is ExecuteResult.DeadLetter or ExecuteResult.Rejected)
            item.lastError = refusal.Code;
        Log.Warning(
            $"[DurableOutboundQueue] {item.type} {ShortKey(item.idempotencyKey)} refused, {result}: "
                + $"code={refusal.Code} detail={refusal.DetailCode} status={refusal.HttpStatus} "
                + $"message={refusal.Message} raw={PreviewRawBody(refusal.RawBody)}"
        );
        return result;
    }

    static bool IsOfMine(QueueItem item) =>
        item.type is QueueItemType.StoneHiddenMineSpendPickaxe or QueueItemType.StoneHiddenMineClearFloor;

    static ExecuteResult Fail(QueueItem item, Exception problem, ExecuteResult result)
    {
        Log.Warning(
            $"[DurableOutboundQueue] execute exception type={item.type}: {problem.GetType().Name}: {problem.Message}"
        );
        return result;
    }

    /// <summary>Enough to recognise it; a log holds no whole answer.</summary>
    static string PreviewRawBody(string raw)
    {
        const int LongestPreview = 240;
        if (raw.Length == 0)
            return "<empty>";
        string line = raw.Replace('\r', ' ').Replace('\n', ' ');
        return line.Length > LongestPreview ? line[..LongestPreview] + "..." : line;
    }

    /// <returns>True when it will never be sent again.</returns>
    bool Settle(QueueItem item, ExecuteResult result)
    {
        switch (result)
        {
            case ExecuteResult.Success:
                _queue.Remove(one => one == item);
                return false;
            case ExecuteResult.Deferred:
                return false;
            case ExecuteResult.AppCheckDeferred:
                _appCheck = (item.uid, Game.Current.Clock.SinceStart + TimeSpan.FromMilliseconds(AppCheckMilliseconds));
                return Wait(item, AppCheckMilliseconds);
            // They say nothing about the item, so they don't count.
            case ExecuteResult.NoReply or ExecuteResult.NotSent:
                return Wait(item, SilenceMilliseconds);
            // Nobody's change is thrown away for that. The longer it has waited, the more rarely it asks.
            case ExecuteResult.Failed:
                return Wait(
                    item,
                    (int)
                        Math.Clamp(
                            (NowUnixMs() - item.createdAtUnixMs) / 2,
                            _pauseMilliseconds[0],
                            LongestPauseMilliseconds
                        )
                );
            case ExecuteResult.RetainedRejection:
                item.retrySuspended = true;
                _queue.Update(item);
                Log.Warning($"[queue] {item.type} was refused ({item.lastError}) and is kept");
                return false;
            case ExecuteResult.Rejected or ExecuteResult.DeadLetter:
                return GiveUp(item, "the server refuses it for good");
        }
        item.retryCount = IsKeptForEver(item.type) ? Math.Min(item.retryCount + 1, MostTries) : item.retryCount + 1;
        return item.retryCount >= MostTries && !IsKeptForEver(item.type)
            ? GiveUp(item, $"it failed {MostTries} times")
            : Wait(item, _pauseMilliseconds[Math.Clamp(item.retryCount, 0, _pauseMilliseconds.Count - 1)]);
    }

    static bool IsKeptForEver(QueueItemType type) =>
        type
            is QueueItemType.WalletSpendSatiety
                or QueueItemType.StoneAdd
                or QueueItemType.HeroDictionaryClaim
                or QueueItemType.BorderBlockadeSubmitRun;

    bool Wait(QueueItem item, int milliseconds)
    {
        item.nextAttemptUnixMs = NowUnixMs() + milliseconds;
        _queue.Update(item);
        Log.Warning(
            $"[queue] {item.type} {ShortKey(item.idempotencyKey)} waits {milliseconds} ms, after {item.retryCount} "
                + $"failures"
        );
        return false;
    }

    bool GiveUp(QueueItem item, string why)
    {
        string message = $"[queue] {item.type} {ShortKey(item.idempotencyKey)} can't be delivered: {why}";
        // Somebody has taken it back while it was on its way, and wants to hear no more of it.
        if (_queue.Has(item))
            Log.Error(message);
        else
            Log.Info(message);
        _queue.GiveUp(item);
        return true;
    }

    /// <summary>
    /// One request that never gets a reply, while others do, must not keep them all from the server. Now and then it
    /// happens to any request, so it takes several times in a row.
    /// </summary>
    bool IsOnlyThisSilent(QueueItem item)
    {
        _silences = item == _unanswered && _connection.Answers > _answersBefore ? _silences + 1 : 0;
        (_unanswered, _answersBefore) = (item, _connection.Answers);
        if (_silences < MostSilences)
            return false;
        _unanswered = null;
        return true;
    }
}
