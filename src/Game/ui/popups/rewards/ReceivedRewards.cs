using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Shows what the player has received as soon as no other popup is opening or closing. A newer list replaces one that
/// still waits.
/// </summary>
public sealed class ReceivedRewards : Component
{
    const float LongestTransitionSeconds = 3,
        LongestCloseSeconds = 2;

    Routine? _opening;
    IReadOnlyList<RewardPopup.RewardItemData>? _shown;

    /// <summary>True while the list waits for another popup to be gone.</summary>
    public bool IsOnItsWay => _opening is { HasEnded: false };

    /// <summary>A list waits to be shown, or is being read.</summary>
    public bool IsWithPlayer => IsOnItsWay || PopupCanvasManager.Instance.FindPopup<RewardPopup>() is { IsOpen: true };

    public void Show(ItemIDType itemType, int amount)
    {
        if (amount > 0)
            Show([new(itemType, amount)]);
    }

    /// <param name="afterSeconds">Leaves the player time to see what his press has done on the screen.</param>
    public void Show(IReadOnlyList<RewardPopup.RewardItemData>? rewards, float afterSeconds = 0)
    {
        if (rewards is not { Count: > 0 })
            return;
        _shown = rewards;
        ClaimUiGate.NotifyRewardPopupShown(afterSeconds);
        _opening?.Stop();
        _opening = Run(Co_Open(Popups.Get<RewardPopup>(), rewards, afterSeconds));
    }

    /// <summary>Closes the list, even if it hasn't opened yet.</summary>
    public void Withdraw()
    {
        _opening?.Stop();
        PopupCanvasManager.Instance.FindPopup<RewardPopup>()?.Close();
    }

    /// <summary>Closes the list of these rewards, which the server has refused after all. A newer list stays.</summary>
    /// <param name="paid">What of it was paid. The player sees that instead, unless he has closed the list.</param>
    public void Withdraw(
        IReadOnlyList<RewardPopup.RewardItemData> rewards,
        IReadOnlyList<RewardPopup.RewardItemData>? paid = null
    )
    {
        if (_shown != rewards)
            return;
        bool isSeen = IsWithPlayer;
        Withdraw();
        if (isSeen)
            Show(paid);
    }

    IEnumerator Co_Open(RewardPopup popup, IReadOnlyList<RewardPopup.RewardItemData> rewards, float afterSeconds)
    {
        if (afterSeconds > 0)
            yield return Wait.RealSeconds(afterSeconds);
        // What was bought in the camp may come only in the next fight.
        if (
            GameManager.Instance.CurrentState == GameManager.GameState.InRun
            && UIManager.Instance.CurrentOpenPopup is null
        )
            yield return Lull.Co_AwaitSight();
        yield return Wait.While(() => UIManager.Instance.IsTransitioning, LongestTransitionSeconds);
        yield return null;
        popup.Close();
        // An older list is seen to go, or the player would take both for one.
        yield return Wait.While(() => popup.IsActive, LongestCloseSeconds);
        popup.SetupRewards(rewards);
        Sfx.Play(SfxId.UI_RewardPopupOpen);
        yield return Wait.While(() => UIManager.Instance.IsTransitioning, LongestTransitionSeconds);
        popup.Open();
    }
}
