/*
 * Opens the rankings popup in a running game and compares its rows, tabs and buttons with the
 * answers of the server. Each test opens it through the canvas manager and lets game time pass,
 * because answers and animations need it. Delays, a cut line and the count of calls are set or
 * read on the driver's server. The tests also look at what lies behind the screen: the save, which
 * only a refresh may change, and the answer kept by the leaderboard service.
 */
using Xunit;

/// <summary>The rankings, on the real server.</summary>
public sealed class LeaderboardPopupTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start(
        "ground",
        language: "en",
        wallClock: new WallClock(new(2026, 12, 20, 3, 0, 0, TimeSpan.Zero))
    );

    public LeaderboardPopupTests()
    {
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whoever_refreshes_finds_himself_and_sees_who_is_next()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        LeaderboardPopupUI popup = Open();
        // Before a refresh the player's own place is only known as 100+. The first three ranks
        // stand on the steps, so the first row of the list is rank 4.
        Assert.Equal(
            ("100+", "Mira_Ash", "4"),
            (Mine(popup).rankText.Value, popup.layout.topRanks[0].displayNameText.Value, Row(popup, 0).rankText.Value)
        );
        // Looking at the board changes nothing in the save.
        LocalData kept = _driver.Find<SaveLoadDataManager>().Local;
        Assert.Equal(0, kept.lastRecordedCombatPower);
        // This sends the current combat power first, so the save notes it and the board can give
        // an exact place.
        _driver.Click(popup.refreshButton);
        _driver.Run(1);
        Assert.Equal(MathF.Round(hero.AttributeSystem.GetStableCombatPower()), kept.lastRecordedCombatPower);
        int place = int.Parse(Mine(popup).rankText.Value);
        Assert.InRange(place, 100, 119);
        Assert.Equal($"{MathF.Round(hero.AttributeSystem.GetStableCombatPower()):N0}", Mine(popup).scoreText.Value);
        // The list has moved to the player's own row, which is marked.
        LeaderboardEntrySlotUI own = Assert.Single(Rows(popup), static row => row.mySelfHighlight.Object.IsActive);
        Assert.Equal(Mine(popup).rankText.Value, own.rankText.Value);
        // At the next opening it moves there again.
        popup.layout.entries.GoTo(0);
        popup.Close();
        _driver.Run(1);
        Open();
        Assert.Single(Rows(popup), static row => row.mySelfHighlight.Object.IsActive);
    }

    [Fact]
    public void Each_ranking_has_a_tab_of_its_own_and_players_on_it()
    {
        LeaderboardPopupUI popup = Open();
        List<int> tabs = [];
        foreach (string name in RankingNames.All)
        {
            popup.RequestOpenCategory(name);
            _driver.Run(1);
            Assert.True(popup.layout.topRanks[0].IsActive, name);
            // Single throws if no tab or more than one is set, so this also checks that the old
            // tab was released.
            tabs.Add(popup.tabs.All.Index().Single(static tab => tab.Item.isSet).Index);
        }
        // After sorting, the indices must be 0, 1, 2 and so on, so two rankings can't share a tab
        // and no tab is left over.
        Assert.Equal(Enumerable.Range(0, popup.tabs.All.Count), tabs.Order());
    }

    /// <summary>Whoever asks next gets the same answer.</summary>
    [Fact]
    public void A_board_that_was_looked_at_is_still_as_the_server_has_told_it()
    {
        LeaderboardPopupUI popup = Open();
        _driver.Click(popup.tabs.All[1]);
        _driver.Run(1);
        // The popup words the score anew for the screen. The check below makes sure that it hasn't
        // written this text into the kept answer.
        Assert.Equal("Level 15 · floor 10", popup.layout.topRanks[0].scoreText.Value);
        LeaderboardGetResponse told = LeaderboardService.Instance.GetCached(
            LeaderboardService.CategoryChallengeMode,
            LeaderboardService.DefaultSeasonId,
            allowStaleContext: true
        );
        Assert.Equal("Lv.15 / 10F", told.entries[0].scoreText);
    }

    [Fact]
    public void Two_fingers_on_the_button_refresh_the_board_once()
    {
        _driver.Put<Player>("warrior", 4, 4);
        LeaderboardPopupUI popup = Open();
        popup.refreshButton.Press();
        // No step runs between the two presses, so the second comes before the first has got any
        // answer.
        popup.refreshButton.Press();
        _driver.Run(1);
        Assert.Single(_driver.Server.Calls, static call => call.Function == "gameLeaderboardSubmit");
    }

    [Fact]
    public void The_board_can_be_refreshed_once_in_a_minute_also_when_it_was_closed()
    {
        _driver.Put<Player>("warrior", 4, 4);
        LeaderboardPopupUI popup = Open();
        Assert.True(popup.refreshButton.isPressable);
        _driver.Click(popup.refreshButton);
        _driver.Run(1);
        Assert.False(popup.refreshButton.isPressable);
        popup.Close();
        _driver.Run(1);
        Open();
        Assert.False(popup.refreshButton.isPressable);
        // About 3.5 seconds have passed since the press, through closing and opening. Sixty more
        // are surely beyond the minute, which counts from the press and not from the opening.
        _driver.Run(60);
        Assert.True(popup.refreshButton.isPressable);
    }

    [Fact]
    public void The_board_of_a_season_opens_also_for_somebody_who_took_no_part()
    {
        LeaderboardPopupUI popup = Open();
        // An unknown name is asked for first, and must not keep the valid request after it from
        // opening its tab.
        popup.RequestOpenCategory("none of ours");
        popup.RequestOpenCategory(LeaderboardService.CategoryBorderBlockade);
        _driver.Run(1);
        Assert.Equal(
            (true, true, false),
            (popup.tabs.All[3].isSet, popup.layout.myNotRankedRoot.Object.IsActive, Mine(popup).IsActive)
        );
    }

    [Fact]
    public void Old_rows_stay_when_the_line_is_dead_and_a_new_board_says_so()
    {
        LeaderboardPopupUI popup = Open();
        _driver.Server.IsCut = true;
        _driver.Click(popup.refreshButton);
        _driver.Run(1);
        // The board on screen was loaded before the cut, so a failed refresh leaves it there and
        // shows no offline face.
        Assert.Equal((true, ListFace.None), (popup.layout.topRanks[0].IsActive, popup.faces.Shown));
        // The last tab doesn't even know its season.
        BorderBlockadeService.Instance.InvalidateOverview();
        foreach (int tab in (ReadOnlySpan<int>)[3, 1])
        {
            _driver.Click(popup.tabs.All[tab]);
            _driver.Run(1);
            Assert.Equal((false, ListFace.Offline), (popup.layout.topRanks[0].IsActive, popup.faces.Shown));
        }
        // He needn't wait for the button below, which rests for a minute.
        _driver.Server.IsCut = false;
        _driver.Click(popup.faces.retry);
        _driver.Run(2);
        Assert.True(popup.layout.topRanks[0].IsActive);
    }

    /// <summary>An older answer that comes later changes nothing.</summary>
    [Fact]
    public void The_newest_question_owns_the_screen()
    {
        LeaderboardPopupUI popup = Open();
        string best = popup.layout.topRanks[0].scoreText.Value;
        // The answer for the third tab is now due two seconds after its click. The test goes back
        // to the first tab after one second.
        _driver.Server.DelaySeconds = 2;
        _driver.Click(popup.tabs.All[2]);
        _driver.Run(1);
        _driver.Click(popup.tabs.All[0]);
        // A new answer would take two seconds, so what is seen after 0.2 must come from memory.
        _driver.Run(0.2f);
        Assert.Equal(best, popup.layout.topRanks[0].scoreText.Value);
        // By now the answer for the third tab has arrived as well. It may neither replace the rows
        // nor leave the loading indicator on.
        _driver.Run(3);
        Assert.Equal((best, false), (popup.layout.topRanks[0].scoreText.Value, popup.loadingIndicator.Object.IsActive));
    }

    LeaderboardPopupUI Open()
    {
        _driver.Find<PopupCanvasManager>().OpenRankingPopup();
        // Lets the popup open and the first board arrive before anybody looks at it.
        _driver.Run(1.5f);
        return Popups.Get<LeaderboardPopupUI>();
    }

    static LeaderboardEntrySlotUI Mine(LeaderboardPopupUI popup) => popup.layout.mySlot;

    /// <summary>
    /// Collects the rows that exist below the list at this moment, so the result has to be fetched
    /// anew after scrolling or opening.
    /// </summary>
    static List<LeaderboardEntrySlotUI> Rows(LeaderboardPopupUI popup)
    {
        var rows = new List<LeaderboardEntrySlotUI>();
        popup.layout.entries.Object.GetAllInChildren(rows);
        return rows;
    }

    LeaderboardEntrySlotUI Row(LeaderboardPopupUI popup, int record) =>
        _driver.RowOf<LeaderboardEntrySlotUI>(popup.layout.entries, record);
}
