using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Takes the rewards of heroes' stories. A claim that finds no line stays in the queue under its own key, and the next
/// press only hurries it up.
/// </summary>
public sealed class HeroClaims
{
    const float LongestSeconds = 30,
        FlareSeconds = 0.3f;

    /// <summary>The stories whose reward the player waits for.</summary>
    readonly HashSet<string> _waiting = [];

    /// <summary>Just taken, and not seen yet.</summary>
    string? _taken;

    public HeroClaims() => DurableOutboundQueue.OnHeroDictionaryClaimSucceeded += Succeed;

    /// <summary>Something was taken, or the waiting has ended.</summary>
    public event Action? Changed;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public bool IsWaiting(HeroDictionaryEntry entry) => _waiting.Contains(entry.id);

    /// <summary>True once, for the one that was just taken.</summary>
    public bool WasJustTaken(HeroDictionaryEntry entry)
    {
        if (_taken != entry.id)
            return false;
        _taken = null;
        return true;
    }

    public async Task Take(HeroDictionaryEntry entry)
    {
        if (IsWaiting(entry) || Save.IsHeroDictionaryCompleted(entry.id) || !CodexNews.AreMet(Save.Server, entry))
            return;
        string uid = AuthRuntimeContext.Uid,
            key = "hero_dictionary_reward_" + entry.id;
        if (uid.Length == 0)
        {
            Tell("dq_network_error");
            return;
        }
        _waiting.Add(entry.id);
        Changed?.Invoke();
        bool hasHero = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power);
        string? problem = await Send(uid, key, entry.id);
        // Some stories make all heroes stronger.
        if (hasHero && Save.IsHeroDictionaryCompleted(entry.id))
            PowerUpIndicatorController.TellInCamp(power);
        // Otherwise its answer has come, and has told all.
        if (!_waiting.Remove(entry.id))
            return;
        Changed?.Invoke();
        if (problem is not null)
            Tell(problem);
    }

    /// <returns>What the player has to be told.</returns>
    async Task<string?> Send(string uid, string key, string story)
    {
        if (IsQueued())
            DurableOutboundQueue.RetryPendingHeroDictionaryClaimNow(uid, key);
        else
        {
            var claim = new QueueItem
            {
                uid = uid,
                idempotencyKey = key,
                type = QueueItemType.HeroDictionaryClaim,
                payloadJson = Game.Own<WireJson>()
                    .Write(new DurableOutboundQueue.HeroDictionaryClaimPayload { achievementId = story }),
            };
            bool isKept = await DurableOutboundQueue.TryEnqueuePersisted(claim);
            if (!isKept)
                return "dq_network_error";
        }
        await DurableOutboundQueue.TryFlushAsync(uid);
        // Somebody else may have begun to send.
        Clock clock = Game.Current.Clock;
        double end = clock.RealTime + LongestSeconds;
        while (DurableOutboundQueue.IsFlushInProgress && IsQueued() && !clock.IsRealOver(end))
            await Task.Yield();
        if (IsQueued())
            return "dq_network_error";
        if (Save.IsHeroDictionaryCompleted(story))
            return null;
        // Refused for good: the server knows these heroes better.
        RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Character);
        return "codex.refused";

        bool IsQueued() => DurableOutboundQueue.HasPending(uid, QueueItemType.HeroDictionaryClaim, key);
    }

    /// <summary>Also for a claim of an earlier day, which brings no popup.</summary>
    void Succeed(string uid, string key, HeroDictionaryClaimResponse answer)
    {
        bool isAwaited = _waiting.Remove(answer.achievementId);
        _taken = isAwaited ? answer.achievementId : null;
        Changed?.Invoke();
        // The fire flares up first.
        PopupCanvasManager screens = PopupCanvasManager.Instance;
        if (isAwaited && answer.rewardAmount > 0)
            screens.After(FlareSeconds, () =>
                screens.OpenRewardPopup([new() { itemType = ItemIDType.StarGem, amount = answer.rewardAmount }])
            );
    }

    static void Tell(string message) =>
        PopupCanvasManager.Instance.ShowSystemMessageType2(message, SystemMessages.UsualSeconds);
}
