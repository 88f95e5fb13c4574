/*
 * Explain runs as a routine that BoardLesson.Teach stops early once the player carries the
 * blessing off, so the popup opened between the messages is closed in a finally block.
 */
using System.Collections;
using System.Numerics;
using Engine;
using Guide = TutorialBlockerUI.TutorialGuideType;

/// <summary>Explains over the open board what a blessing says of itself, and what a line does for it.</summary>
sealed class LineLesson : BoardLesson
{
    protected override int Blessing => TaughtBlessings.Line;

    protected override IEnumerator Explain()
    {
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        Screen.ShowBlocker(fadesHud: false);
        yield return Words.Co_ShowAndWait(this, 0, null);
        Words.HideLine();
        yield return Screen.Co_TapGuide(Guide.CheckBingoBless);
        // TaughtAltar sets Given just before it begins this lesson; otherwise the last of the
        // player's blessings serves, and with none the popup is skipped.
        BlessInstance? meant = Lessons.Blessings.Given
            ?? GameManager.Instance.ActivePlayer?.currentPlayerBlesses.MyArtifacts.Values.LastOrDefault();
        // Cleared so that a later run doesn't show this blessing again.
        Lessons.Blessings.Given = null;
        try
        {
            if (meant is not null)
                popups.ShowBlessInfoPopup(meant, Vector2.Zero);
            yield return Screen.Co_TapGuide(Guide.CheckBingoGrade);
            Screen.ShowBlocker(fadesHud: false);
            // Message 0 came before the popup: of three messages, 1 and 2 are left.
            for (int message = 1; message < messages.Length; message++)
            {
                yield return Words.Co_ShowAndWait(this, message, null);
                Words.HideLine();
            }
        }
        finally
        {
            popups.FindPopup<BlessInfoPopup>()?.Close();
        }
        Lessons.EndTutorialSequence();
    }
}
