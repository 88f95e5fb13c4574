using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Claims the rewards of the heroes' stories. Without a connection the claim stays in the queue, and another press only
/// sends it sooner.
/// </summary>
public sealed class HeroClaims
{
    const float FlareSeconds = 0.3f;

    /// <summary>The stories whose reward the player waits for.</summary>
    readonly HashSet<string> _waiting = [];

    /// <summary>The story whose reward was just taken, until its row has shown that.</summary>
    string? _taken;

    public HeroClaims() => DurableOutboundQueue.OnHeroDictionaryClaimSucceeded += Succeed;

    /// <summary>Raised when a reward was paid, and when the waiting for one begins or ends.</summary>
    public event Action? Changed;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public bool IsWaiting(HeroDictionaryEntry entry) => _waiting.Contains(entry.id);

    /// <summary>True once after each reward, for the row that then celebrates.</summary>
    public bool TryBeginCelebration(HeroDictionaryEntry entry)
    {
        if (_taken != entry.id)
            return false;
        _taken = null;
        return true;
    }

    public async Task Take(HeroDictionaryEntry entry)
    {
        if (IsWaiting(entry) || !CodexNews.CanClaim(entry))
            return;
        _waiting.Add(entry.id);
        Changed.Tell("codex");
        bool hasHero = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power);
        ClaimFate fate = await RewardClaim.WhenPaid(HeroStoryMessage.Of(AuthRuntimeContext.Uid, entry.id));
        // Some stories make all heroes stronger.
        if (hasHero && fate == ClaimFate.Paid)
            PowerUpIndicatorController.TellInCamp(power);
        // If the reward was paid, Succeed has told the player already.
        if (!_waiting.Remove(entry.id))
            return;
        Changed.Tell("codex");
        if (fate != ClaimFate.Paid)
            Refusals.TellUnclaimed(fate == ClaimFate.Refused ? "" : null, "codex.refused");
    }

    /// <summary>Called for each claim that was paid. One that was left from an earlier day brings no popup.</summary>
    void Succeed(string uid, string key, HeroDictionaryClaimResponse answer)
    {
        bool isAwaited = _waiting.Remove(answer.achievementId);
        if (isAwaited)
            _taken = answer.achievementId;
        Changed.Tell("codex");
        if (!isAwaited || answer.rewardAmount <= 0)
            return;
        // The fire flares up first.
        PopupCanvasManager screens = PopupCanvasManager.Instance;
        screens.After(FlareSeconds, () =>
            screens.OpenRewardPopup([new() { itemType = ItemIDType.StarGem, amount = answer.rewardAmount }])
        );
    }
}
