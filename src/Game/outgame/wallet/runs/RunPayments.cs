using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Pays for runs and special modes with satiety. It is spent at once, so that a run can begin without waiting; the
/// <see cref="RunPaymentMessage"/> tells the server later.
/// </summary>
public sealed class RunPayments(SatietyPurse stamina)
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>False if that isn't possible; <see cref="SatietyPurse.LastError"/> then says why.</summary>
    /// <param name="amount">If it is negative, the payment is refused without an error.</param>
    public bool TryPay(
        int amount,
        int hero,
        string reason,
        bool isSpecialMode,
        int rewardMultiplier = 1,
        float rewardScale = 1
    )
    {
        if (amount < 0)
            return false;
        if (Save.Server.satiety < amount)
        {
            stamina.LastError = SatietyPurse.TooLittle;
            // It may have grown since the server last told it.
            stamina.Read().Watch("reading the satiety");
            return false;
        }
        if (AuthRuntimeContext.Uid.Length == 0)
        {
            stamina.LastError = SatietyPurse.NobodySignedIn;
            return false;
        }
        if (Prepare(hero, isSpecialMode, "local_first:" + reason) is not { } run)
            return false;
        stamina.Spend(amount);
        DurableOutboundQueue.Leave(
            QueueItemType.WalletSpendSatiety,
            PurseCalls.KeyOf($"spendSatietyLocal:{reason}"),
            new DurableOutboundQueue.WalletSpendSatietyPayload
            {
                clientRunSessionVersion = 1,
                amount = amount,
                selectedCharacterType = hero,
                suppressRunIdAssignment = isSpecialMode,
                normalStageIndex = run.StageIndex,
                clientRunId = run.Id,
                clientRunSeed = run.Seed,
                clientKarmaRngSeed = run.KarmaSeed,
                rewardMultiplier = Math.Max(1, rewardMultiplier),
                rewardScale = Math.Clamp(rewardScale, StarSeedReward.LeastScale, 1),
                route = isSpecialMode ? null : Save.ActiveRun.campaignRoute,
            }
        );
        return true;
    }

    /// <summary>
    /// Gives back the satiety for a run that was never begun, or that has to end because its next room could not be
    /// built. The server is told, ends the run and gives back the same amount.
    /// </summary>
    /// <param name="floor">The last floor that could be played; 0 before the run.</param>
    /// <param name="next">The floor whose room is missing; 0 before the run.</param>
    public void GiveBack(int floor, int next)
    {
        if (Save.Identity.Owner is not { Length: > 0 } owner)
            return;
        int paid = PaidRun.PriceOf(Save.ActiveRun);
        stamina.Spend(-paid);
        DurableOutboundQueue.Leave(
            QueueItemType.WalletAddSatiety,
            RunRefund.KeyOf(Save.ActiveRun.runId, floor, next),
            new DurableOutboundQueue.WalletAddSatietyPayload { amount = paid, source = RunRefund.Source },
            owner
        );
    }

    /// <summary>Takes over the answer to a payment for a run, which may confirm that run.</summary>
    /// <param name="isOfServer">Whether the server has given the run its id and its seeds.</param>
    /// <returns>Whether the server has accepted the payment.</returns>
    public bool Take(WalletSatietyResponse? answer, ReadTicket asked, bool isOfServer = false)
    {
        if (answer is null || !stamina.TakeChange(answer, asked))
            return false;
        PaidRun.Confirm(answer, isOfServer);
        return true;
    }

    /// <summary>Names the run that is about to be paid for. Null if none can begin; sets the error then.</summary>
    internal PaidRun? Prepare(int hero, bool isSpecialMode, string reason)
    {
        PaidRun? run = PaidRun.Prepare(hero, isSpecialMode, reason);
        stamina.LastError = run is null ? SatietyPurse.NoRun : null;
        // What still waits in the queue may be the reason, so it is sent now.
        if (run is null)
            DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid).Watch("telling the server");
        return run;
    }
}
