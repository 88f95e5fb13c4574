using Engine;
using Xunit;

public sealed class LessonWordsTests
{
    /// <summary>Or the game would wait for a tap, and nobody would know.</summary>
    [Fact]
    public void A_line_without_its_speaker_is_shown_as_a_message()
    {
        using GameDriver driver = GameDriver.Start("ground");
        TutorialStepData step = new() { messages = [driver.Content.Get<TextRecord>("lesson.camp")] };
        TutorialManager lessons = driver.Find<TutorialManager>();
        Routine said = lessons.Run(lessons.Words.Co_ShowAndWait(step, 0, null));
        driver.Run(0.5f);
        Assert.True(driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing);
        Assert.False(said.HasEnded);
    }
}
