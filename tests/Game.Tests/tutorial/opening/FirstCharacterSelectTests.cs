/*
 * Plays the opening in which a new player chooses his first hero: three pictures, the choice
 * between mage and warrior, a question with yes and no, and some closing words.
 * NewPlayer.OpenChoice starts the sequence, and the tests then click or press their way through
 * it. They check that the choice is saved only at the very end, and that early or hasty presses
 * neither get lost nor choose anybody.
 */
using Engine;
using Xunit;

public sealed class FirstCharacterSelectTests
{
    [Fact]
    public void Whoever_hesitates_may_choose_again_and_the_last_choice_is_kept()
    {
        using var driver = GameDriver.Start("ground");
        driver.SignIn();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        FirstCharacterSelectPopupController opening = NewPlayer.OpenChoice(driver, out Routine played);
        for (int picture = 0; picture < 3; picture++)
            Press(opening.advanceButton);
        // Both heroes are refused once, so the question has to work again after each no.
        Press(opening.mageButton);
        Press(opening.noButton);
        Press(opening.warriorButton);
        Press(opening.noButton);
        Press(opening.mage);
        Assert.Contains("벨파", opening.step5Text.Value, StringComparison.Ordinal);
        Press(opening.yesButton);
        Press(opening.advanceButton);
        // After yes there are two more presses to go. The first must neither end the opening nor
        // save the choice, and the second does both.
        Assert.False(played.HasEnded || save.Local.initialCharacterSelected);
        Press(opening.advanceButton);
        Assert.True(played.HasEnded && save.Local.initialCharacterSelected);
        Assert.Equal(PlayerType.Mage, save.GetSavedPlayerType());
        driver.StepUntil(() => UserProfileService.Instance.Current?.avatarId == "character_Mage_0", 3);
        // Once is enough.
        Assert.True(opening.Run(opening.RunOpeningSequence()).HasEnded);

        void Press(Button button)
        {
            driver.Run(0.5f);
            driver.Click(button);
            driver.Run(0.5f);
        }
    }

    /// <summary>Else his click is lost, and the next one, for the question, lands on the other hero.</summary>
    [Fact]
    public void Whoever_has_said_no_may_choose_as_soon_as_both_heroes_are_back()
    {
        using var driver = GameDriver.Start("ground");
        FirstCharacterSelectPopupController opening = NewPlayer.OpenChoice(driver, out _);
        // Goes the usual way to the mage but stops before yes, so that the question is open.
        foreach (
            Button next in NewPlayer.WayThrough(opening, PlayerType.Mage).TakeWhile(next => next != opening.yesButton)
        )
        {
            driver.Run(1.5f);
            driver.Click(next);
        }
        driver.Run(1.5f);
        driver.Click(opening.noButton);
        // Twice the fade time and a tenth of a second more, the earliest moment at which the
        // heroes must take a click.
        driver.Run(2 * opening.stepFadeSeconds + 0.1f);
        driver.Click(opening.warriorButton);
        driver.Run(1.5f);
        // The question can be answered again, so the click on the warrior has counted.
        Assert.True(opening.yesButton.IsInReach);
    }

    /// <summary>A player who taps quickly through the story must not answer the question by that.</summary>
    [Fact]
    public void Presses_that_were_meant_for_the_words_before_choose_nobody()
    {
        using var driver = GameDriver.Start("ground");
        FirstCharacterSelectPopupController opening = NewPlayer.OpenChoice(driver, out _);
        for (int picture = 0; picture < 3; picture++)
        {
            driver.Run(0.5f);
            driver.Press(Key.Space);
        }
        // The same has to hold for the choice of the hero and for the question after it.
        foreach (Button answer in (Button[])[opening.warriorButton, opening.yesButton])
        {
            for (int press = 0; press < 3; press++)
            {
                // Presses that follow each other every 0.4 seconds keep the button out of reach
                // although it is already visible. A quiet 0.6 seconds after the last one frees it,
                // and then Space chooses.
                driver.Run(0.4f);
                driver.Press(Key.Space);
            }
            Assert.True(answer.IsActive && !answer.IsInReach);
            driver.Run(0.6f);
            Assert.True(answer.IsInReach);
            driver.Press(Key.Space);
        }
        driver.Run(0.3f);
        // The yes button is gone, so the last press was taken as the answer.
        Assert.False(opening.yesButton.IsActive);
    }
}
