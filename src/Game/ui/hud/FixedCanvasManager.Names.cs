/*
 * Passes calls from the rest of the game on to the parts of the HUD, and keeps no state of its
 * own. Calls for the camp and for fights go through the panels, those for goals, exits, flashes
 * and the boss straight to their parts. Fades of the root and of the lower group run through
 * GroupFades, where a new fade replaces the one under way on that group. Where several parts have
 * to change together, a method here calls them in turn.
 */
using Engine;

/// <summary>Members that other code calls, and that mostly lead to the smaller classes of the HUD.</summary>
public partial class FixedCanvasManager
{
    // The whole HUD, and its two panels.

    public void SetPanelForState(GameManager.GameState state) => panels.SetPanelForState(state);

    public void ForceCampPanelVisible() => panels.Show(isCamp: true);

    /// <summary>
    /// Fades only the outermost group; the sections keep their own alpha. Each step of the fade
    /// also sets whether taps go through, namely at an alpha of 0.01 or less, so it overwrites what
    /// SetInputActive chose before.
    /// </summary>
    public void FadeRootOnlyTo(float targetAlpha, float duration) => canvasGroup.FadeTo(targetAlpha, duration);

    /// <summary>While it is inactive, taps go through it to the game. It looks the same.</summary>
    public void SetInputActive(bool active) => canvasGroup.letsThrough = !active;

    /// <summary>
    /// A duration of 0 stops a running fade and sets the alpha at once.
    /// </summary>
    public void SetRootAlpha(float alpha) => FadeRootOnlyTo(alpha, duration: 0);

    /// <summary>
    /// Changes the root and the sections, so raising the root alone doesn't undo it.
    /// RestoreAllAlpha turns to both.
    /// </summary>
    public void FadeCanvasTo(float targetAlpha, float duration)
    {
        FadeRootOnlyTo(targetAlpha, duration);
        FadeAllSectionsTo(targetAlpha, duration);
    }

    public void ShowFullHud() => RestoreAllAlpha();

    public void RestoreAllAlpha()
    {
        SetRootAlpha(1);
        Battle.RestoreAllAlpha();
    }

    // The buttons of the camp, and their dots.

    public void RefreshCampPanelVisibility() => Camp.RefreshCampPanelVisibility();

    public void RequestAllCampPinRefresh() => Camp.RequestAllPinRefresh();

    public void RequestCampPinRefresh(CampPinTarget target) => Camp.RequestPinRefresh(target);

    public void SetCampPinVisible(CampPinTarget target, bool visible) => Camp.SetPinVisible(target, visible);

    public void RequestPostRedDotRefresh() => Camp.RequestPostRedDotRefresh();

    public void SetPostRedDotVisible(bool visible) => Camp.SetPostRedDotVisible(visible);

    // Sections.

    public void FadeUnderTo(float alpha, float duration) => underGroup.FadeTo(alpha, duration);

    public void FadeAllSectionsTo(float targetAlpha, float duration) => Battle.FadeAllSectionsTo(targetAlpha, duration);

    public void SetAllSectionsAlpha(float alpha) => Battle.SetAllSectionsAlpha(alpha);

    public void RestoreHudAlpha() => Battle.RestoreHudAlpha();

    public void FadeCurrencyTo(float alpha, float duration) => Battle.FadeCurrencyTo(alpha, duration);

    public void FadeKarmaTo(float alpha, float duration) => Battle.FadeKarmaTo(alpha, duration);

    public void FadeRightGroupTo(float alpha, float duration) => Battle.FadeRightGroupTo(alpha, duration);

    public void FadeMenuGroupTo(float alpha, float duration) => Battle.FadeMenuGroupTo(alpha, duration);

    public void FadeBlessInventoryGroupTo(float alpha, float duration) =>
        Battle.FadeBlessInventoryGroupTo(alpha, duration);

    public void FadeStatusAndHpTo(float alpha, float duration) => Battle.FadeStatusAndHpTo(alpha, duration);

    /// <summary>
    /// The lower group belongs to this class, status and health to the battle panel, so it takes
    /// two calls to fade them together.
    /// </summary>
    public void FadeUnderStatusHpTo(float alpha, float duration)
    {
        FadeUnderTo(alpha, duration);
        FadeStatusAndHpTo(alpha, duration);
    }

    public void SetKarmaAlpha(float alpha) => Battle.SetKarmaAlpha(alpha);

    public void SetBlessInventoryAlpha(float alpha) => Battle.SetBlessInventoryAlpha(alpha);

    public void SetMenuGroupAlpha(float alpha) => Battle.SetMenuGroupAlpha(alpha);

    public void SetStatusAndHpAlpha(float alpha) => Battle.SetStatusAndHpAlpha(alpha);

    public void SetUnderAlpha(float alpha) => FadeUnderTo(alpha, duration: 0);

    // The small boards.

    public Box MobileBingoBoard_4X4_P1 => Battle.MobileBingoBoard_4X4_P1;
    public Box MobileBingoBoard_3X3_P1 => Battle.MobileBingoBoard_3X3_P1;
    public BingoBoardView MobileBingoBoardView_4X4_P1 => Battle.MobileBingoBoardView_4X4_P1;
    public BingoBoardView MobileBingoBoardView_3X3_P1 => Battle.MobileBingoBoardView_3X3_P1;

    // Flashes and alarms.

    public Image HitEffectImage => feedback.hitEffectImage;
    public float HitEffectDuration => feedback.hitEffectDuration;

    /// <summary>
    /// Damage and healing name only a colour, while shield and satiety also pass a peak alpha of
    /// their own.
    /// </summary>
    public void FlashHitEffectDamage() => feedback.Flash(HudHitFlash.DamageRgb);

    public void FlashHitEffectHeal() => feedback.Flash(HudHitFlash.HealRgb);

    public void FlashHitEffectShieldRecover() =>
        feedback.Flash(HudHitFlash.ShieldRecoverRgb, HudHitFlash.ShieldRecoverPeakAlpha);

    public void FlashHitEffectSatietyRecover() =>
        feedback.Flash(HudHitFlash.SatietyRecoverRgb, HudHitFlash.SatietyRecoverPeakAlpha);

    public void SetHpAlertActive(bool active) => feedback.SetAlarm(active);

    // A boss.

    public void SetBossHpVisible(bool show) => bossBar.Object.IsOn = show;

    /// <summary>
    /// Hands out the bar itself, not a copy. Each room start sets anew whether it is seen, so a
    /// caller's choice lasts only until then.
    /// </summary>
    public BossBar GetBossHpGroup() => bossBar;

    public Text GetBossTimerText() => bossBar.time;

    public void SetBossName(TextRecord? name) => bossBar.ShowName(name);

    // The next stage and the next goal.

    public void ShowDungeonStagePanel() => stagePanel.Show();

    public void HideDungeonStagePanel() => stagePanel.Hide();

    public void HideDungeonStagePanelImmediate() => stagePanel.HideImmediate();

    public void RequestCampArrivalStagePanel() => stagePanel.RequestOnArrival();

    /// <summary>Shows or hides the goal and the exits, as the present mode needs them.</summary>
    public void RefreshQuestGroupVisibility()
    {
        goal.Refresh();
        exits.Refresh();
    }

    /// <summary>Names the next stage as the goal.</summary>
    /// <param name="clearTutorialOverride">Whether to forget the goal that a lesson has set.</param>
    public void RefreshStageClearMilestoneHud(bool clearTutorialOverride)
    {
        // Has to come before the next call, which asks the same object for the key of the goal to
        // show.
        if (clearTutorialOverride)
            PopupCanvasManager.Instance.tutorialMilestoneUI.ClearTutorialMilestoneOverride();
        // Writes a new goal only while the camp is shown, no special mode is on and no tutorial is
        // active. Otherwise it just sets which lines are visible.
        goal.ShowNextStage();
    }

    /// <summary>
    /// Does nothing in a special mode. Unlike the two methods below, it doesn't make the line
    /// visible in the camp.
    /// </summary>
    public void ShowMilestone(string title, string description) => goal.Show(title, description);

    /// <summary>
    /// Ignored in a special mode. While the camp is shown, it also makes the line visible there.
    /// </summary>
    public void ShowMilestoneDescriptionKey(string key) => goal.ShowKey(key);

    public void ShowMilestoneDescriptionRaw(string description) => goal.ShowRaw(description);

    /// <summary>
    /// Outside of the camp the key goes to the lesson line, even in a special mode. In the camp
    /// that line is emptied and hidden, and the key goes to the camp's line instead, unless it is
    /// empty: then the camp's line stays as it was.
    /// </summary>
    public void ShowTutorialMilestoneDescriptionKey(string key) => goal.ShowLesson(key);

    // Lessons.

    /// <summary>Hides what a new player couldn't understand yet: karma, blessings and the purse.</summary>
    public void HideBeforeFirstBlessing()
    {
        SetKarmaAlpha(0);
        SetBlessInventoryAlpha(0);
        // With a duration of 0 the purse vanishes at once, like the other two.
        FadeCurrencyTo(0, 0);
    }

    public void ShowTutorialSkip() => tutorialSkip.Show();

    public void HideTutorialSkip() => tutorialSkip.Hide();

    public void SuspendTutorialSkipForElevatorTransition() => tutorialSkip.SuspendForElevatorTransition();

    // Special runs.

    public void SetPracticeModeActive(bool active) => exits.SetPracticeModeActive(active);

    /// <summary>
    /// Makes the same call as RefreshStoneBeltVisibility: either one refreshes all that the exits
    /// control.
    /// </summary>
    public void RefreshPracticeExitButtonVisibility() => exits.Refresh();

    public void RefreshStoneBeltVisibility() => exits.Refresh();

    public void ShowBorderBlockadeCorrosionGauge(float remainingSeconds, float durationSeconds) =>
        raidClock.Show(remainingSeconds, durationSeconds);

    public void HideBorderBlockadeCorrosionGauge() => raidClock.Object.IsOn = false;

    /// <summary>For developers only.</summary>
    public void SetCheatInvincibilityHudActive(bool active) =>
        cheatInvincibilityHudRoot.Object.IsOn = active && CheatSettings.EnableCheatMenu;
}
