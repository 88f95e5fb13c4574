using System.Collections;
using Engine;

/// <summary>
/// Takes the hero through a portal to where it leads: to the next floor, into a secret room, or to the end of his
/// stage. Where the gate can show it, he rides away first.
/// </summary>
sealed class PortalExit(Portal portal)
{
    const float FadeSeconds = 0.3f;

    /// <summary>The hero is about to get something that he would lose by leaving.</summary>
    bool IsGiftNear =>
        KarmaManager.Instance.Choices.IsLastChance || portal.OwnerRoom is { } room && ChestController.IsOneGiving(room);

    public void Take(Player hero)
    {
        if (IsGiftNear)
            portal.Run(Co_TakeAfterGift(hero));
        else
            Leave(hero);
    }

    /// <summary>
    /// Cards open as soon as the hero stands still, and a chest soon gives its blessing. He may also step back, and
    /// come again later.
    /// </summary>
    IEnumerator Co_TakeAfterGift(Player hero)
    {
        Ref<Player> meant = hero;
        while (meant.Now is { CurrentHp: > 0 } waiting && waiting.ThisGrid == portal.ThisGrid)
        {
            // In this order, since the board may stay open for long, and looking for gifts goes through the whole room.
            if (!GameManager.Instance.InGamePlayPauseCheck() && !IsGiftNear)
            {
                Leave(waiting);
                yield break;
            }
            yield return null;
        }
    }

    void Leave(Player hero)
    {
        if (TutorialManager.IsTutorialStage)
        {
            FixedCanvasManager.InstanceOrNone?.SuspendTutorialSkipForElevatorTransition();
            GameManager.Instance.FirstLessons.Finish();
        }
        if (portal.portalAnimator is { } animator && animator.HasParameter(portal.upBoolName))
            portal.Run(Co_Ride(hero, animator));
        else
            GoOn();
    }

    IEnumerator Co_Ride(Player hero, Animator animator)
    {
        GameManager game = GameManager.Instance;
        portal.IsProcessingEnter = true;
        game.onGameStop = true;
        try
        {
            animator.SetBool(portal.openBoolName, false);
            animator.SetBool(portal.upBoolName, true);
            hero.FadeOut(FadeSeconds);
            yield return Wait.Seconds(portal.enterDelay);
            GoOn();
        }
        finally
        {
            animator.SetBool(portal.upBoolName, false);
            portal.IsProcessingEnter = false;
            game.onGameStop = false;
        }
    }

    void GoOn()
    {
        GameManager game = GameManager.Instance;
        TutorialManager.Instance.HideMilestone();
        if (portal.portalType is PortalType.ToNextFloor or PortalType.ToNextStage)
            DailyQuestManager.Instance.ReportProgress(DailyQuestType.UseElevator, 1);
        switch (portal.portalType)
        {
            case PortalType.ToNextFloor:
            case PortalType.ToNextStage when SaveLoadDataManager.Instance.Progress.inSecretRoom:
                game.MoveToNextFloor();
                break;
            case PortalType.ToNextStage:
                game.OnStageClear();
                break;
            case PortalType.ToSpecificFloor:
                Log.Info(
                    $"[SecretRoom] Portal '{portal.Name}' entering prepared specific room route. "
                        + $"ownerRoom={portal.OwnerRoom?.Type.ToString() ?? "None"}"
                );
                if (AchievementManager.IsNormalModeAchievementRun())
                    AchievementManager.Instance.UpdateProgress(AchievementTriggerType.UseGoldenElevator, 1);
                game.EnterPreparedSecretRoom();
                break;
        }
    }
}
