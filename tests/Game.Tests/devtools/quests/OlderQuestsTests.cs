/*
 * Sends deaths to the quest manager and follows progress, payment and the popup through a chain of
 * quests. Progress beyond a goal flows on into the next quest, so the numbers below build on one
 * another.
 */
using Engine;
using QuestSystem;
using Xunit;

/// <summary>Quests in a row: each leads to the next one, and pays once.</summary>
public sealed class OlderQuestsTests
{
    [Fact]
    public void Fallen_foes_count_for_one_quest_after_the_other()
    {
        using GameDriver driver = GameDriver.Start("ground", isDeveloper: true);
        driver.Press(Key.Q);
        driver.Run(0.5f);
        QuestPopupUI popup = Popups.Get<QuestPopupUI>();
        Assert.Equal((true, 3), (popup.IsOpen, popup.quests.Count));
        QuestManager quests = driver.Find<QuestManager>();
        Enemy skeleton = driver.Put<Enemy>("skeleton", 3, 0);
        // Twelve deaths fill foes_10 with ten, and the other two count for foes_30.
        for (int foe = 0; foe < 12; foe++)
            driver.Find<EventManager>().OnEnemyDied(skeleton);
        Assert.Equal(
            (10, 2, "foes_30"),
            (quests.GetProgress("foes_10"), quests.GetProgress("foes_30"), quests.GetCurrentQuest()?.questId)
        );
        int gold = driver.Find<ItemManager>().Gold;
        driver.Run(0.2f);
        driver.Click(driver.RowOf<QuestSlotUI>(popup.quests, 0).claimButton);
        // The click has paid 20. Asking again fails for foes_10 because it is paid, and for
        // foes_30 because it stands at 2.
        Assert.Equal(
            (gold + 20, false, false),
            (driver.Find<ItemManager>().Gold, quests.ClaimReward("foes_10"), quests.ClaimReward("foes_30"))
        );
        // 2 + 28 completes foes_30, and the next 100 complete foes_100.
        quests.UpdateProgress(28);
        quests.UpdateProgress(100);
        // After the last quest the first one is shown again.
        Assert.Equal((true, "foes_10"), (quests.IsCompleted("foes_100"), quests.GetCurrentQuest()?.questId));
        driver.Press(Key.Q);
        driver.Run(0.5f);
        Assert.False(popup.IsOpen);
    }
}
