/*
 * Asks for a guide to a button whose screen isn't open yet and follows the pointer through three
 * stages: nothing found, the button found once its screen is on, and a key shown in place of the
 * hand after a key press.
 */
using Engine;
using Xunit;

public sealed class ScreenPointerTests
{
    /// <summary>A screen may be long in coming, and the whole tree is looked through for it.</summary>
    [Fact]
    public void What_is_missing_is_looked_for_now_and_then_and_found_soon()
    {
        using GameDriver driver = GameDriver.Start("ground");
        TutorialBlockerUI blocker = driver.Find<PopupCanvasManager>().tutorialBlocker;
        blocker.ShowGuide(TutorialBlockerUI.TutorialGuideType.EquipPointTutorial4, isBlocking: false);
        ScreenPointer pointer = driver.Game.Scenes.Find<ScreenPointer>();
        driver.Run(1);
        Assert.Null(pointer.Found);
        // The least of 50 steps counts, so a step that searches the tree may allocate, but at
        // least one step must allocate nothing.
        Assert.Equal(
            0,
            Enumerable
                .Range(0, 50)
                .Min(_ =>
                {
                    long before = GC.GetAllocatedBytesForCurrentThread();
                    driver.Step();
                    return GC.GetAllocatedBytesForCurrentThread() - before;
                })
        );
        EquipUI bag = Popups.Get<EquipUI>();
        bag.Object.IsOn = true;
        // The search doesn't run in each step, so the pointer gets 0.3 seconds to notice the
        // screen.
        driver.Run(0.3f);
        Assert.Equal(bag.closeButton.Object, pointer.Found?.Object);
        Assert.Equal((true, false), (pointer.hand.IsActive, pointer.key.IsActive));
        // A hand says nothing to somebody who has no pointer.
        driver.Press(Key.W);
        driver.Run(0.1f);
        Assert.Equal((false, true), (pointer.hand.IsActive, pointer.key.IsActive));
    }
}
