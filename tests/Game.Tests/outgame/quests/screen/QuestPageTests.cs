/*
 * Checks what the quest page shows and where its parts lead: the rows, their rewards, the dot on
 * the tab, the stones on the way to the chest and the notice shown without a line. Most tests use
 * the game of QuestGame and open the popup with Open; the first one starts a game of its own,
 * because it needs the camp. The popup also holds the page of achievements, where a newcomer
 * already has something to claim, so tests choose a tab (0 for quests, 1 for achievements) when it
 * matters which page is open.
 */
using Engine;
using Server;
using Xunit;

public sealed class QuestPageTests : QuestGame
{
    /// <summary>
    /// Each case names a quest, the popup that a press on it should open, and the message that
    /// should appear. A null door means that the quest popup stays open. The flags prepare the
    /// player or say that the pointer must aim at the portal.
    /// </summary>
    [Theory]
    [InlineData("daily_equipment", typeof(ShopUI), "")]
    [InlineData("daily_hero", typeof(CharacterSelectPopupUI), "")]
    [InlineData("daily_ghoul", typeof(EventModePopupUI), "")]
    // Nobody has told this player of the boards yet.
    [InlineData("daily_summon", null, "That didn't work. Please try again in a moment.")]
    [InlineData("daily_summon", null, "There's no prize board right now.", false, false, true)]
    [InlineData("daily_summon", null, "Summon: opens after your next run", false, true)]
    [InlineData("daily_karma", null, "Hazel waits for you after a run.")]
    [InlineData("daily_zeriz", null, "On a run, golden elevators with a coin lead to Zeriz.", true)]
    [InlineData(Kill, null, "Enter the portal", true)]
    public void A_press_on_a_quest_leads_to_where_it_is_done_or_says_it(
        string quest,
        Type? door,
        string said,
        bool pointsToGate = false,
        bool isBeforeFirstHero = false,
        bool isToldOfNoBoard = false
    )
    {
        using GameDriver driver = GameDriver.Start("1.Game", language: "en");
        driver.WaitForCamp();
        if (isBeforeFirstHero)
        {
            // Marks the earlier lessons as done, so that the one added below can be the current
            // one when the steps are refreshed.
            ServerAuthorityData known = driver.Find<SaveLoadDataManager>().Server;
            known.campTutorialDone = known.deathTutorialDone = known.campWakeUpTutorialDone = true;
            driver.Game.Add(new FirstLessons.School());
            driver.Find<TutorialManager>().RefreshTutorialSteps();
        }
        if (isToldOfNoBoard)
        {
            driver.SignIn();
            // Replaces one answer of the server with a list without boards. The forced read makes
            // the game take it in, which separates "there is none" from "nobody has said yet".
            driver.Server.Instead = new Dictionary<string, string>
            {
                ["gachaGetDimensionSummonConfig"] = """{"ok":true,"data":{"ok":true,"banners":[]}}""",
            };
            driver.Ask(static _ => ShopManager.Instance.Boards.Read(force: true));
        }
        DailyQuestManager quests = driver.Find<DailyQuestManager>();
        // Gives the player this one quest for today, so it's sure to be in row 0.
        quests.InitializeWithServerState(
            new() { currentDate = DailyQuestClientTime.GetAuthoritativeLocalDateString(), selectedQuests = [quest] }
        );
        DailyQuestPopupUI page = Popups.Get<DailyQuestPopupUI>();
        page.Open();
        page.Object.Get<AchievementTab>().tabs.Choose(0);
        driver.Run(0.5f);
        // Presses the words of the row and not its claim button, since only the row leads to the
        // place.
        driver.Click(driver.RowOf<DailyQuestSlot>(page.Object.Get<DailyQuestUIController>().slotContainer, 0).words);
        driver.Run(0.5f);
        Assert.Equal(
            (door ?? typeof(DailyQuestPopupUI), said),
            (UIManager.Instance.CurrentOpenPopup?.GetType(), driver.Message)
        );
        // The guide may have no target at all, which counts as not pointing to the gate.
        SceneObject? pointedAt = GameManager.Instance.ActivePlayer.exitDirectionGuide.elevatorPointer.Target;
        Assert.Equal(pointsToGate, pointedAt?.Get<Portal>() is not null);
    }

    [Fact]
    public void Touched_a_reward_says_what_it_is()
    {
        DailyQuestUIController popup = Open();
        List<ItemTap> rewards = [];
        Driver.RowOf<DailyQuestSlot>(popup.slotContainer, 0).Object.GetAllInChildren(rewards);
        popup.balloon.Object.GetAllInChildren(rewards);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        foreach (ItemTap reward in rewards)
        {
            Driver.Click(reward);
            Driver.Run(0.5f);
            // An item without a use has null here, and then the line for it must be hidden and not
            // merely empty.
            Assert.Equal(
                (true, Game.Of<Texts>().Get(reward.item.localizedName.Name), reward.item.use?.Written),
                (about.IsOpen, about.itemNameText.Value, about.useText.Object.IsOn ? about.useText.Value : null)
            );
            about.Close();
            Driver.Run(0.5f);
        }
        // Without this count the loop would also pass if there were nothing to touch.
        Assert.Equal(3, rewards.Count);
    }

    [Fact]
    public void A_quest_shows_whatever_it_gives()
    {
        // One row is set up three times in a row, as a reused row would be. The seeds must change
        // the first picture and hide the second sign, and the usual quest must bring both back.
        DailyQuestSlot row = Driver.RowOf<DailyQuestSlot>(Open().slotContainer, 0);
        DailyQuestData usual = Quests.Config.GetQuestById(Kill);
        var seeds = new DailyQuestData
        {
            questId = usual.questId,
            titleKey = usual.titleKey,
            descriptionKey = usual.descriptionKey,
            rewards = [new() { itemType = ItemIDType.StarSeed, amount = 300 }],
        };
        Assert.Equal("icons/gem 5, icons/pass-point 40", Shown(usual));
        Assert.Equal("icons/star-seed 300", Shown(seeds));
        Assert.Equal("icons/gem 5, icons/pass-point 40", Shown(usual));

        string Shown(DailyQuestData quest)
        {
            row.Setup(quest, Quests, static _ => { });
            (Image Sign, Text Amount)[] rewards =
            [
                (row.gem, row.crystalRewardText),
                (row.point, row.passExpRewardText),
            ];
            // Only signs that are active count, so a hidden one can't slip by with an old amount.
            return string.Join(
                ", ",
                rewards
                    .Where(static reward => reward.Sign.IsActive)
                    .Select(static reward => $"{reward.Sign.picture.Name} {reward.Amount.Value}")
            );
        }
    }

    [Fact]
    public void Keys_stop_once_in_each_row()
    {
        DailyQuestUIController popup = Open();
        // Completes the foes alone, which moves that quest to row 0. Its stop is the claim button,
        // while the rows that can't be claimed are stops themselves.
        Quests.ReportProgress(DailyQuestType.KillMonster, 100);
        Driver.Run(0.5f);
        var reach = new ElementsInReach();
        reach.Look();
        for (int row = 0; row < Quests.SelectedQuests.Count; row++)
        {
            DailyQuestSlot slot = Driver.RowOf<DailyQuestSlot>(popup.slotContainer, row);
            // Single fails both when a row can't be reached and when keys would stop in it twice.
            Assert.Equal(
                row == 0 ? slot.claimButton : slot.row,
                Assert.Single(reach.All, element => element.Object.IsIn(slot.Object))
            );
        }
    }

    [Fact]
    public void A_page_wears_its_dot_until_it_is_open_and_is_found_again()
    {
        DailyQuestUIController popup = Open();
        AchievementTab other = popup.Object.Get<AchievementTab>();
        // The dot can appear only for a page that isn't open, so the other page is chosen before
        // the quests are done.
        other.tabs.Choose(1);
        DoAll();
        Driver.Run(0.1f);
        Assert.True(popup.pin.Object.IsOn);
        other.tabs.Choose(0);
        Driver.Run(0.1f);
        Assert.False(popup.pin.Object.IsOn);
        other.tabs.Choose(1);
        Driver.Run(0.1f);
        // The rewards are still unclaimed, but they have been seen, so leaving the page doesn't
        // bring the dot back.
        Assert.False(popup.pin.Object.IsOn);
        // Something waits on both pages, so the last one opens.
        Reopen();
        Assert.True(other.achievementPage.Object.IsOn);
        // Empties the page of achievements, so that only the quests have something left to claim.
        Driver.Click(other.claimAllAchievementsButton);
        Driver.Run(2);
        CloseGifts();
        // Now something waits on one page only, so that one opens, although it wasn't the last.
        Reopen();
        Assert.True(popup.page.Object.IsOn && !other.achievementPage.Object.IsOn);
    }

    [Fact]
    public void A_quest_that_was_done_meanwhile_is_the_first_thing_to_see()
    {
        DailyQuestUIController popup = Open();
        AchievementTab other = popup.Object.Get<AchievementTab>();
        other.tabs.Choose(1);
        Reopen();
        // One achievement could be claimed from the beginning.
        Assert.True(other.achievementPage.Object.IsOn && AchievementManager.Instance.HasClaimableAchievementRewards());
        Popups.Get<DailyQuestPopupUI>().Close();
        Driver.Run(1);
        // This quest is done while the popup is closed, so nobody has seen it yet. That outweighs
        // both the last page and the waiting achievement, unlike quests that were already seen.
        Quests.ReportProgress(DailyQuestType.KillMonster, 40);
        Open();
        Assert.True(popup.page.Object.IsOn);
    }

    [Fact]
    public void As_much_as_before_of_something_else_brings_the_dot_back()
    {
        DailyQuestUIController popup = Open();
        Quests.ReportProgress(DailyQuestType.KillMonster, 40);
        Driver.Run(0.1f);
        popup.Object.Get<AchievementTab>().tabs.Choose(1);
        // Asks for the claim directly, because the page with the button is hidden behind the other
        // tab.
        popup.OnQuestClaimRequested(Kill);
        Driver.Run(0.5f);
        Assert.False(popup.pin.Object.IsOn);
        // One reward waited before the claim and one waits now, but for another quest. Comparing
        // only how many there are would leave the dot off.
        Quests.ReportProgress(DailyQuestType.UseElevator, 100);
        Driver.Run(0.1f);
        Assert.True(popup.pin.Object.IsOn);
    }

    [Fact]
    public void Without_a_line_the_popup_stays_and_asks_again()
    {
        Driver.Server.IsCut = true;
        DailyQuestUIController popup = Open();
        Assert.Equal(
            (true, ListFace.Offline, 0),
            (Popups.Get<DailyQuestPopupUI>().IsOpen, popup.faces.Shown, popup.Slots.Count)
        );
        Driver.Server.IsCut = false;
        // The line is back, but this test relies on the button to ask again. The next test gets
        // the quests without it.
        Driver.Click(popup.faces.retry);
        Driver.Run(1.5f);
        Assert.Equal((ListFace.None, 5), (popup.faces.Shown, popup.Slots.Count));
    }

    [Fact]
    public void Quests_that_come_by_themselves_take_the_place_of_the_failure()
    {
        Driver.Server.IsCut = true;
        DailyQuestUIController popup = Open();
        Driver.Server.IsCut = false;
        Read();
        // No time runs after Read, so the page must have changed as soon as the quests were there.
        Assert.Equal((ListFace.None, true, 5), (popup.faces.Shown, popup.slotContainer.IsActive, popup.Slots.Count));
    }

    [Fact]
    public void What_was_taken_before_lies_lit_on_the_way()
    {
        Read();
        // Claimed before the popup opens, so the stone must be lit by the first drawing and not by
        // a claim on the page.
        Quests.MarkAsClaimed(Kill);
        DailyQuestUIController popup = Open();
        // A newcomer has an achievement to take.
        popup.Object.Get<AchievementTab>().tabs.Choose(0);
        List<Image> stones = [];
        popup.stones.Object.GetAllInChildren(stones);
        // One claimed quest of five lights the first stone and no other.
        Assert.Equal([true, false, false, false, false], stones.Select(stone => stone.picture == popup.litStone));
    }
}
