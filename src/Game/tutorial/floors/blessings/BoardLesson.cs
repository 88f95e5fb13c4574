using System.Collections;
using Engine;

/// <summary>
/// Explains something over the open board, in messages: a bubble would lie behind it. A player who carries the new
/// blessing there meanwhile knows what to do.
/// </summary>
abstract class BoardLesson : TutorialStepData
{
    /// <summary>The only blessing whose board shows what this explains, by its number.</summary>
    protected abstract int Blessing { get; }

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        Routine told = Lessons.Run(Explain());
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
        Words.HideLine();
        Screen.HideGuide();
        Lessons.EndTutorialSequence();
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

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        if (begins?.overBoard != Blessing)
            check.Mistake($"begins: this lesson explains what is there with \"overBoard\": {Blessing}", "begins");
    }

    /// <summary>Ends the step when the player has read everything.</summary>
    protected abstract IEnumerator Explain();
}
