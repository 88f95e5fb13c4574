/*
 * Checks what the raid's screens show and which buttons they let be pressed: the wall, its loadout
 * page, the heroes' stands and the rankings behind it. The tests open the wall through a RaidGame
 * of their own and read texts and buttons from the popup's fields, running the driver first where
 * an answer or a change of page has to arrive.
 */
using Engine;
using Xunit;

public sealed class RaidBoardTests : IDisposable
{
    readonly RaidGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_wall_tells_the_whole_score_of_the_board_and_leads_there()
    {
        // The score of five billion doesn't fit into an int, so scorePrimary stands at the largest
        // one, 2147483647, and only scoreText holds the whole value. A screen that formatted the
        // number would show 2,147,483,647.
        _game.Driver.Server.Instead = new Dictionary<string, string>
        {
            ["gameBorderBlockadeLeaderboardGet"] =
                """{"ok":true,"data":{"ok":true,"boardId":"x","myRank":4,"myEntry":{"rank":4"""
                + ""","scorePrimary":2147483647,"scoreText":"5,000,000,000","isMe":true}}}""",
        };
        BorderBlockadePopupController wall = _game.Open();
        _game.Driver.Run(0.5f);
        Assert.Equal("5,000,000,000", wall.bestText.Value);
        _game.Driver.Click(wall.rankingButton);
        _game.Driver.Run(1);
        LeaderboardPopupUI rankings = Popups.Get<LeaderboardPopupUI>();
        Assert.Equal(
            (true, true, "5,000,000,000"),
            (rankings.IsOpen, rankings.tabs.All[3].isSet, rankings.layout.mySlot.scoreText.Value)
        );
    }

    [Fact]
    public void Whoever_is_put_on_an_empty_stand_jumps_onto_it()
    {
        BorderBlockadePopupController wall = _game.Open();
        bool jumps = false;
        // The tween is looked for inside the event, as it may have ended by the time Choose
        // returns. Handlers run in the order they were added, and this one comes after those the
        // wall added while opening.
        wall.party.Changed += () => jumps = _game.Driver.Game.Tweens.Has(wall.party.heroSlots[0].hero.Object);
        _game.Choose(wall, 0, PlayerType.Mage);
        Assert.True(jumps);
    }

    [Fact]
    public void A_closed_difficulty_shows_its_power_and_says_what_opens_it()
    {
        // The expected texts below are English, so the language is set before the wall writes its
        // own.
        Game.Of<Texts>().Language = "en";
        BorderBlockadePopupController wall = _game.Open();
        Assert.Equal("Prepare", wall.enterText.Value);
        // Two steps lead to Hard, which stays closed until Normal is cleared.
        for (int step = 0; step < 2; step++)
            _game.Driver.Click(wall.next);
        int power = wall.Config.GetDifficulty(BorderBlockadeDifficulty.Hard).recommendedPower;
        Assert.Equal(
            (false, "<sprite=icons/lock> Clear Normal first", $"<sprite=icons/swords> {ResultNumbers.Grouped(power)}"),
            (wall.enter.isPressable, wall.enterText.Value, wall.powerText.Value)
        );
    }

    [Fact]
    public void Whoever_has_fewer_keys_than_a_fight_costs_stays_at_the_wall()
    {
        Game.Of<Texts>().Language = "en";
        BorderBlockadePopupController wall = _game.Open();
        _game.Choose(wall, 0, PlayerType.Mage);
        wall.enter.Press();
        _game.Driver.Run(0.5f);
        Assert.Equal((true, true), (wall.loadout.deploy.isPressable, wall.loadout.deployText.Value.Contains("-1")));
        // The price rises above what he owns while the page is already open. It is shown again to
        // weigh the new price against his keys.
        RaidGame.AskForMoreKeysThanHeHas();
        wall.loadout.Show(wall.Config, wall.Wish);
        Assert.Equal(
            (false, Game.Of<Texts>().Get("UI_No_Key")),
            (wall.loadout.deploy.isPressable, wall.loadout.deployText.Value)
        );
    }

    /// <summary>His fight has its result by then, so the server wouldn't let it begin again.</summary>
    [Fact]
    public void Whoever_gave_up_at_the_board_pays_again()
    {
        BorderBlockadePopupController wall = _game.Open();
        _game.Choose(wall, 0, PlayerType.Mage);
        _game.Driver.Click(_game.Deploy(wall).cancelButton);
        _game.Driver.Run(0.5f);
        _game.Driver.Click(Popups.Get<RaidLeavePopup>().giveUpButton);
        _game.Confirm();
        wall = _game.Open();
        // A fight that still counted as paid could be deployed whatever the price. With a price he
        // can't afford, a locked button proves that a new key is asked for.
        RaidGame.AskForMoreKeysThanHeHas();
        wall.loadout.Show(wall.Config, wall.Wish);
        Assert.Equal(
            (false, Game.Of<Texts>().Get("UI_No_Key")),
            (wall.loadout.deploy.isPressable, wall.loadout.deployText.Value)
        );
    }
}
