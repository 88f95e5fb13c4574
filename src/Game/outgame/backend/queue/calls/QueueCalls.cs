/*
 * Carries a queue item from its stored JSON to the server and back to an ExecuteResult. Send
 * checks the account and marks the item as sent, then Tell picks the payload class and the method
 * for the item's type. The result comes from that method, or from an exception: Judge and
 * MeaningOf interpret refusals by the server, and Fail logs other problems with the result chosen
 * by the catch clause. The order of the catch clauses and of the checks in MeaningOf matters, as
 * the first match decides.
 */
using Engine;
using OutGame.Auth;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Sends one item of the queue, and says what the server's answer means for it. Each kind of item has a method that
/// calls the server and writes the answer into the save: a new kind needs a line in <see cref="Tell"/>.
/// </summary>
static class QueueCalls
{
    /// <summary>Turns all failures into a result, and throws only when the call is cancelled.</summary>
    public static async Task<ExecuteResult> Send(QueueItem item, CancellationToken ct)
    {
        string uid = AuthRuntimeContext.Uid;
        // An item goes out only under the account that made it. The check comes before MarkSent,
        // so a deferred item isn't marked as sent. The log gets only the ends of the two ids.
        if (item.uid != uid)
        {
            Log.Warning(
                "[DurableOutboundQueue] execution deferred after account boundary "
                    + $"item_uid_suffix={UidSuffix(item.uid)} auth_uid_suffix={UidSuffix(uid)}"
            );
            return ExecuteResult.Deferred;
        }
        UntoldChanges.MarkSent(item);
        try
        {
            // The await must stay inside the try: if the task were returned as it is, its
            // exceptions would pass by the catch clauses below.
            return await Tell(item, ct);
        }
        catch (BackendApiException refusal)
        {
            return Judge(item, refusal);
        }
        // In the hidden mine, the server may have counted the cancelled change, so the item is always sent again.
        catch (OperationCanceledException) when (ct.IsCancellationRequested && !IsOfMine(item))
        {
            // Reached only if the caller asked to stop. A cancellation from elsewhere, such as a
            // timeout within a client, fails the filter and ends in the last clause as Retry, and
            // so does any cancellation of a mine item.
            throw;
        }
        catch (BackendCallException problem) when (!problem.IsAnswered)
        {
            // No answer means that the server may or may not have done the work, which is why this
            // is kept apart from Retry. A problem with an answer falls through to the clauses
            // below.
            return Fail(item, problem, ExecuteResult.NoReply);
        }
        // Trying again won't help: the same text couldn't be read next time either.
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
        // Kinds that don't use With get the whole item, and no payload is read for them here.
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
            QueueItemType.MembershipClaimStarGem => ClaimCalls.MembershipGems(item, ct),
            QueueItemType.DailyGiftClaim => With<DailyGiftClaimPayload>(ClaimCalls.DailyGift),
            QueueItemType.WalletMutatePersistentCurrency => With<WalletMutatePersistentCurrencyPayload>(
                CollectionCalls.Collected
            ),
            QueueItemType.ShopExecuteExchange => With<ShopExecuteExchangePayload>(ExchangeCalls.Send),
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

        // Payloads that read as null become a dead letter. Tell isn't async, so a payload that
        // can't be read throws before there is a task, and Send still catches that because it
        // calls Tell within its try.
        Task<ExecuteResult> With<T>(Func<QueueItem, T, CancellationToken, Task<ExecuteResult>> send)
            where T : class =>
            Game.Own<WireJson>().Read<T>(item.payloadJson) is { } payload
                ? send(item, payload, ct)
                : Task.FromResult(ExecuteResult.DeadLetter);

        Task<ExecuteResult> Unknown()
        {
            // Logs the number, since a value that the enum doesn't define has no name.
            Log.Warning($"[DurableOutboundQueue] unknown item type={(int)item.type}");
            return Task.FromResult(ExecuteResult.DeadLetter);
        }
    }

    /// <summary>Finds out what a refusal means for the item, and logs it.</summary>
    static ExecuteResult Judge(QueueItem item, BackendApiException refusal)
    {
        ExecuteResult result = MeaningOf(refusal, item);
        // Only a final result writes the code here. For a result that leads to another attempt,
        // this step leaves lastError as it is.
        if (result is ExecuteResult.DeadLetter or ExecuteResult.Rejected)
            item.lastError = refusal.Code;
        Log.Warning(
            $"[DurableOutboundQueue] {item.type} {ShortKey(item.idempotencyKey)} refused, {result}: "
                + $"code={refusal.Code} detail={refusal.DetailCode} status={refusal.HttpStatus} "
                + $"message={refusal.Message} raw={PreviewRawBody(refusal.RawBody)}"
        );
        return result;
    }

    static ExecuteResult MeaningOf(BackendApiException refusal, QueueItem item)
    {
        // Comes before all rules for single kinds, so a raid refused with this code is put off too
        // and never reaches RaidCalls.Judge.
        if (refusal.Code == "APP_CHECK_REQUIRED")
            return ExecuteResult.AppCheckDeferred;
        if (item.type == QueueItemType.BorderBlockadeSubmitRun)
            return RaidCalls.Judge(item, refusal);
        // Stands before the rules for payments and exchanges: a satiety payment refused with
        // INTERNAL is Failed, without asking RunPayment.
        if (refusal.Code == "INTERNAL" || refusal.IsAuthError)
            return ExecuteResult.Failed;
        // A payment is settled here in either case, so the general rule at the end never sees it.
        if (item.type == QueueItemType.WalletSpendSatiety)
            return RunPayment.IsRefusedForGood(refusal) ? ExecuteResult.Rejected : ExecuteResult.Retry;
        // Matches only refusals that ExchangeCalls recognizes. Others go on to the general rule,
        // as do those of the codex below.
        if (item.type == QueueItemType.ShopExecuteExchange && ExchangeCalls.IsRefused(refusal))
            return ExecuteResult.DeadLetter;
        if (item.type == QueueItemType.HeroDictionaryClaim && CodexCalls.IsRefused(refusal))
            return ExecuteResult.Rejected;
        // A refusal for good ends an item unless it belongs to the hidden mine, which gets Retry
        // even then.
        return refusal.IsForGood && !IsOfMine(item) ? ExecuteResult.DeadLetter : ExecuteResult.Retry;
    }

    /// <summary>
    /// Both uses must agree on these kinds: the catch clause in Send for cancelled calls, and the
    /// last rule of MeaningOf.
    /// </summary>
    static bool IsOfMine(QueueItem item) =>
        item.type is QueueItemType.StoneHiddenMineSpendPickaxe or QueueItemType.StoneHiddenMineClearFloor;

    /// <summary>
    /// Passes the given result through, so that a catch clause can log and return in one step. It
    /// doesn't touch lastError.
    /// </summary>
    static ExecuteResult Fail(QueueItem item, Exception problem, ExecuteResult result)
    {
        Log.Warning(
            $"[DurableOutboundQueue] execute exception type={item.type}: {problem.GetType().Name}: {problem.Message}"
        );
        return result;
    }

    /// <summary>The log gets only the beginning of an answer.</summary>
    static string PreviewRawBody(string raw)
    {
        const int LongestPreview = 240;
        // Keeps the log entry on one line. Each character is replaced by one space, so the length
        // stays the same.
        string line = raw.Replace('\r', ' ').Replace('\n', ' ');
        // An answer of 300 characters is cut to 240 and gets three dots, 243 in all. One of
        // exactly 240 stays whole.
        return line.Length > LongestPreview ? line[..LongestPreview] + "..." : line;
    }
}
