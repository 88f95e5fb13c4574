using System.Collections;
using System.Numerics;
using Engine;
using Guide = TutorialBlockerUI.TutorialGuideType;

/// <summary>The lessons on altars, on the board and its curses, and on walls that take a pickaxe to break.</summary>
static class BlessingLessons
{
    /// <summary>Whether the hero's room still has a wall that takes a pickaxe to break.</summary>
    public static bool IsWallLeft => GameManager.Instance.CurrentRoom?.Object.GetInChildren<Wall>() is not null;

    public static IEnumerator Bless(TutorialManager lessons, TutorialStepData step, SceneObject? hero)
    {
        yield return lessons.Words.Co_SayAll(step, hero, afterFirst: static () =>
        {
            FixedCanvasManager.Instance.SetKarmaAlpha(1);
            FixedCanvasManager.Instance.SetBlessInventoryAlpha(1);
        });
        if (IsWallLeft)
            lessons.Lights.Show(TutorialFloorTriggerType.Guide_Pickaxe);
    }

    public static IEnumerator Pickaxe(
        TutorialManager lessons,
        LessonHold hold,
        TutorialStepData step,
        SceneObject? hero
    )
    {
        FixedCanvasManager.Instance.SetAllSectionsAlpha(1);
        return lessons.Remarks.Co_Teach(hold, step, hero);
    }

    /// <summary>Lights the way on before the hero speaks of it.</summary>
    public static IEnumerator LightTheWay(
        TutorialManager lessons,
        LessonHold hold,
        TutorialFloorTriggerType way,
        TutorialStepData step,
        SceneObject? hero
    )
    {
        lessons.Lights.Show(way);
        return lessons.Remarks.Co_Teach(hold, step, hero);
    }

    /// <summary>
    /// Explains a curse over the open board. The last picture stays until the player breaks the curse.
    /// </summary>
    public static IEnumerator UnlockCurseSlot(TutorialManager lessons, TutorialStepData step, SceneObject? hero)
    {
        yield return Co_UntilCarried(lessons, Co_Explain());
        lessons.ShowGuideSimple(Guide.RemoveCurse);

        IEnumerator Co_Explain()
        {
            yield return lessons.Screen.Co_ShowGuideAndWait(Guide.NoticeCurse);
            yield return lessons.Words.Co_SayAll(step, hero);
        }
    }

    /// <summary>Explains over the open board what a blessing says of itself, and what a line does for it.</summary>
    public static IEnumerator BingoComplete(TutorialManager lessons, TutorialStepData step, SceneObject? hero) =>
        Co_UntilCarried(lessons, Co_ExplainLine(lessons, step, hero));

    static IEnumerator Co_ExplainLine(TutorialManager lessons, TutorialStepData step, SceneObject? hero)
    {
        LessonWords words = lessons.Words;
        LessonScreen screen = lessons.Screen;
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        screen.ShowBlocker(fadesHud: false);
        yield return words.Co_ShowAndWait(step, 0, hero);
        words.HideLine();
        yield return screen.Co_TapGuide(Guide.CheckBingoBless);
        BlessInstance? meant = lessons.Blessings.Given
            ?? GameManager.Instance.ActivePlayer?.currentPlayerBlesses.MyArtifacts.Values.LastOrDefault();
        lessons.Blessings.Given = null;
        try
        {
            if (meant is not null)
                popups.ShowBlessInfoPopup(meant, Vector2.Zero);
            yield return screen.Co_TapGuide(Guide.CheckBingoGrade);
            screen.ShowBlocker(fadesHud: false);
            for (int message = 1; message < step.messages.Length; message++)
            {
                yield return words.Co_ShowAndWait(step, message, hero);
                words.HideLine();
            }
        }
        finally
        {
            popups.FindPopup<BlessInfoPopup>()?.Close();
        }
        lessons.EndTutorialSequence();
    }

    /// <summary>
    /// Explains something over the open board. A player who carries the new blessing there meanwhile knows what to do.
    /// </summary>
    static IEnumerator Co_UntilCarried(TutorialManager lessons, IEnumerator explanation)
    {
        Routine told = lessons.Run(explanation);
        try
        {
            while (!told.HasEnded && FindCarriedOff() is null)
                yield return null;
            if (told.HasEnded)
                yield break;
        }
        finally
        {
            told.Stop();
        }
        lessons.Words.HideLine();
        lessons.Screen.HideGuide();
        lessons.EndTutorialSequence();
        // Something that was explained may still lie over the board.
        yield return Wait.While(static () => FindCarriedOff() is { } board && !IsInFront(board));
        if (FindCarriedOff() is not null)
            LessonScreen.Blocker.HandOver();

        static BlessBingoPopup? FindCarriedOff() =>
            PopupCanvasManager.Instance.FindPopup<BlessBingoPopup>() is { IsOpen: true } board
            && LessonScreen.Blocker.IsCarriedOff(board.SourceBlessSlot)
                ? board
                : null;

        static bool IsInFront(BlessBingoPopup board) =>
            UIManager.Instance.CurrentOpenPopup == board && !board.canvasGroup.isLocked;
    }
}
