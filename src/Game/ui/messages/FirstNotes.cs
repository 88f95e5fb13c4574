using System.Collections;
using Engine;

/// <summary>
/// What the money is for that a hero has for the first time. It is told as soon as nobody fights and nothing else is
/// read.
/// </summary>
public sealed class FindUses
{
    const float ReadingSeconds = 7,
        LeastSeconds = 3,
        QuietSeconds = 1.5f,
        LookSeconds = 0.1f;

    readonly List<Item> _untold = [];

    public void Tell(Item money)
    {
        if (!RewardUses.IsUntold(money) || _untold.Contains(money))
            return;
        _untold.Add(money);
        if (_untold.Count == 1)
            ItemManager.Instance.Run(Co_Tell());
    }

    static bool IsCalm =>
        GameManager.Instance
            is { CurrentState: GameManager.GameState.InRun, CurrentRoom: not { HasLivingEnemies: true } }
        && !GameManager.Instance.InGamePlayPauseCheck()
        && IsNothingRead;

    /// <summary>Two things at once are read by nobody.</summary>
    public static bool IsNothingRead =>
        PopupCanvasManager.InstanceOrNone
            is { messages: { systemMessageUI.IsShowing: false, systemMessageUIType2.IsShowing: false } }
        && WorldSpaceCanvasRoot.InstanceOrNone is not { HasActiveSpeechBubble: true }
        && Game.Current.Scenes.Find<InGameMessageView>() is null
        && Game.Current.Scenes.Find<NumberNames>() is not { label.Object.IsOn: true }
        && Game.Current.Scenes.Find<BattlePanelController>() is not { findUse.IsActive: true };

    IEnumerator Co_Tell()
    {
        while (_untold is [var item, ..])
        {
            for (float quiet = 0; quiet < QuietSeconds; quiet = IsCalm ? quiet + LookSeconds : 0)
                yield return Wait.RealSeconds(LookSeconds);
            // A result may have told it meanwhile.
            if (RewardUses.IsUntold(item) && Game.Current.Scenes.Find<BattlePanelController>() is { } panel)
            {
                Clock clock = Game.Current.Clock;
                double from = clock.RealTime;
                panel.ShowFindUse(RewardUses.WriteNamed(item));
                yield return Wait.While(() =>
                    !clock.IsRealOver(from + ReadingSeconds) && !GameManager.Instance.InGamePlayPauseCheck()
                );
                if (panel.IsAlive)
                    panel.ShowFindUse(null);
                // Another screen came before it was read, and it comes again.
                if (!clock.IsRealOver(from + LeastSeconds))
                    continue;
                RewardUses.Keep(item);
            }
            _untold.Remove(item);
        }
    }
}
