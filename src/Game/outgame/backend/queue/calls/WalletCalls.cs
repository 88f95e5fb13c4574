/*
 * Sends queued wallet changes and writes the answered balances into the UserCurrencyManager.
 * Currency, Key and Satiety take a read ticket before they ask, return Retry on an answer that
 * says nothing, and only then mark the item as told and apply the answer. ReviveAd has neither
 * ticket nor retry. Refusals part ways at the end: Currency and Key go through Settle, which
 * reports Success, while Satiety and ReviveAd go through Reject, which reports Rejected.
 */
using Engine;
using static OutGame.Backend.DurableOutboundQueue;

namespace OutGame.Backend;

/// <summary>
/// Tells the server of changed currencies, keys and satiety. If it refuses a change of currencies or keys, the item is
/// done too, because the answer tells the true balance. A refusal that tells neither a reason nor a balance counts as
/// no answer, and the item is sent again.
/// </summary>
static class WalletCalls
{
    /// <summary>
    /// Stands in lastError where there is no text from the server: for a refused currency change,
    /// and in Reject when the error is empty.
    /// </summary>
    const string Refused = "REFUSED";

    static IWalletBackendClient Wallet => BackendClients.Wallet;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    public static async Task<ExecuteResult> Currency(
        QueueItem item,
        WalletMutateCurrencyPayload said,
        CancellationToken ct
    )
    {
        // Must be taken before the request goes out. It marks the moment of asking, so that the
        // balances in the answer don't replace newer ones that arrive during the await.
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        WalletMutateCurrencyResponse answer = await Wallet.MutateCurrencyAsync(
            new()
            {
                currency = said.currency,
                delta = said.delta,
                reason = said.reason,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );
        // Returns before MarkTold, so the change still counts as untold while it waits to be sent
        // again. A refusal with entries goes on, because those entries are the balance to show.
        if (answer is { ok: false, entries: null })
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        Purse.ApplyWalletBalancesResponse(answer, asked);
        return Settle(item, answer.ok, Refused);
    }

    public static async Task<ExecuteResult> Key(QueueItem item, WalletKeyMutationPayload said, CancellationToken ct)
    {
        // Older releases have stored other names.
        string keyType = KeyPurse.NameOf(said.keyType);
        // Checks the translated name, not the stored one, so an item with an old name that NameOf
        // knows still passes. An unknown name can't improve by resending.
        if (!KeyPurse.IsKey(keyType))
        {
            Log.Error($"[DurableOutboundQueue] invalid key payload type={item.type} keyType={said.keyType}");
            return ExecuteResult.DeadLetter;
        }
        var request = new WalletKeyMutationRequest
        {
            keyType = keyType,
            amount = said.amount,
            source = said.source,
            idempotencyKey = item.idempotencyKey,
        };
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        // Only WalletSpendKey spends. An item of another type that is routed here would add keys,
        // so a new type needs its own case.
        WalletKeyResponse answer =
            item.type == QueueItemType.WalletSpendKey
                ? await Wallet.SpendKeyAsync(request, ct)
                : await Wallet.AddKeyAsync(request, ct);
        // Here the empty error is the sign of an answer without a reason. A refusal with a reason
        // goes on to write the key counts and finish the item.
        if (answer is { ok: false, error: "" })
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        Purse.ApplyWalletKeyResponse(answer, asked);
        return Settle(item, answer.ok, answer.error);
    }

    public static async Task<ExecuteResult> Satiety(QueueItem item, WalletAddSatietyPayload said, CancellationToken ct)
    {
        // The item's key decides, not its payload. For example, "roomInstFail:ab:3:4" is read as
        // run ab, floor 3 and next floor 4, and goes to RunRefund. The payload's amount and source
        // aren't sent then. This check must stay ahead of the ordinary call, or the refund would
        // be sent as plain satiety.
        if (RunRefund.TryRead(item.idempotencyKey) is { } failed)
            return await RunRefund.Tell(item, failed, ct);
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        WalletSatietyResponse answer = await Wallet.AddSatietyAsync(
            new()
            {
                amount = said.amount,
                source = said.source,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );
        if (answer is { ok: false, error: "" })
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        Purse.ApplyWalletSatietyResponse(
            answer,
            acceptRunId: false,
            suppressRunIdAssignment: false,
            acceptLegacyServerIssuedSession: false,
            asked
        );
        // The answer has been applied by now even if it is a refusal. Rejected, rather than
        // Success, tells the queue that the satiety wasn't granted.
        return answer.ok
            ? ExecuteResult.Success
            : Reject(item, $"wallet add satiety rejected source={said.source}", answer.error);
    }

    public static async Task<ExecuteResult> ReviveAd(QueueItem item, CancellationToken ct)
    {
        WalletReviveAdResponse answer = await Wallet.UseReviveAdAsync(
            new() { idempotencyKey = item.idempotencyKey },
            ct
        );
        // Applied before ok is looked at, so a refusal also reaches the purse.
        Purse.ApplyWalletReviveAdResponse(answer);
        return answer.ok ? ExecuteResult.Success : Reject(item, "revive ad record rejected", answer.error);
    }

    /// <summary>
    /// Both ways return Success, so the queue doesn't send the item again. A refusal differs only
    /// by its lastError and the warning.
    /// </summary>
    static ExecuteResult Settle(QueueItem item, bool isGranted, string error)
    {
        if (isGranted)
            return ExecuteResult.Success;
        item.lastError = error;
        Log.Warning(
            $"[DurableOutboundQueue] {item.type} {ShortKey(item.idempotencyKey)} was refused, and the server's "
                + $"count stands. error={error}"
        );
        return ExecuteResult.Success;
    }

    /// <summary>
    /// Unlike Settle, this returns Rejected. It makes sure that lastError isn't empty, so ""
    /// becomes REFUSED.
    /// </summary>
    static ExecuteResult Reject(QueueItem item, string what, string error)
    {
        item.lastError = error.Length > 0 ? error : Refused;
        Log.Warning($"[DurableOutboundQueue] {what} error={item.lastError} idem={ShortKey(item.idempotencyKey)}");
        return ExecuteResult.Rejected;
    }
}
