/*
 * Drives the gold counter in a game that is started anew for each test case, and reads back its
 * text and its scale. The constructor opens the canvas and sets 1,200 without animation, so the
 * first tests count from there. The last two tests build a display of their own under the
 * counter's parent and use the counter for its place in the tree. Time passes when a test calls
 * Run or Step on the driver, so a check right after a call sees what that call did at once.
 */
using Engine;
using Xunit;

public sealed class CounterTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly AnimatedCurrencyDisplay _gold;

    public CounterTests()
    {
        _gold = _driver
            .Open<FixedCanvasManager>()
            .Object.GetInChildren<ItemDisplayUI>()
            .goldText.Object.Get<AnimatedCurrencyDisplay>();
        _driver.Run(0.6f);
        _gold.SetValueInstant(1200);
    }

    string Shown => _gold.Object.Get<Text>().Value;
    /// <summary>
    /// The boost is applied to the parent, so the scale is read there and not on the text itself.
    /// </summary>
    float Size => _gold.Object.Parent.LocalScale.X;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(50, "1,250\u00a0<color=#59D94CFF>+50</color>")]
    [InlineData(-500, "700\u00a0<color=#E64C4CFF>-500</color>")]
    [InlineData(-1_500, "-300\u00a0<color=#E64C4CFF>-1,500</color>")]
    [InlineData(15_000, "16,200\u00a0<color=#59D94CFF>+15K</color>")]
    [InlineData(0, "1,200")]
    public void A_change_stands_beside_the_new_value_for_a_moment(int change, string shown)
    {
        // The new total is expected before any time passes; the number doesn't count up. A change
        // of 0 gets no addition beside it but is held to the same boosted size.
        _gold.AnimateTo(1200 + change);
        Assert.Equal(shown, Shown);
        _driver.Run(0.1f);
        Assert.Equal(1 + _gold.scaleBoost, Size, 0.02f);
        _driver.Run(0.95f);
        Assert.Equal((AnimatedCurrencyDisplay.FormatNumber(1200 + change), 1f), (Shown, Size));
    }

    [Fact]
    public void A_second_change_begins_at_what_is_shown()
    {
        _gold.AnimateTo(1250);
        _driver.Run(0.3f);
        // The difference is taken from 1,250, the number now on show, so it reads +10 and not +60.
        _gold.AnimateTo(1260);
        Assert.StartsWith("1,260\u00a0<color=#59D94CFF>+10<", Shown);
        // The first change is 0.98 s old by now and the second 0.68 s. The pattern wants an alpha
        // that begins with neither 0 nor F: half faded, so the second change has its own clock.
        _driver.Run(0.68f);
        Assert.Matches("1,260\u00a0<color=#59D94C[1-9A-E].>", Shown);
        // Switching the counter off ends the animation at once. A change made while it is off is
        // written plainly, without an addition.
        _gold.Object.IsOn = false;
        Assert.Equal(("1,260", 1f), (Shown, Size));
        _gold.AnimateTo(1300);
        Assert.Equal("1,300", Shown);
    }

    [Fact]
    public void It_is_written_anew_in_another_language()
    {
        Game.Of<Texts>().Language = "de-DE";
        Assert.Equal("1.200", Shown);
    }

    [Fact]
    public void The_purse_follows_the_run()
    {
        var box = new SceneObject("Purse", _gold.Object.Parent);
        Text Number(string name) => new SceneObject(name, box).Add(new Text());
        Text gold = Number("Gold");
        var save = _driver.Manager<SaveLoadDataManager>();
        var items = _driver.Manager<ItemManager>();
        // Set before the display is added, so 40 is its first value and no change.
        save.Runtime.inventory.gold = 40;
        box.Add(
            new ItemDisplayUI
            {
                goldText = gold,
                keyText = Number("Keys"),
                pickaxeText = Number("Pickaxes"),
            }
        );
        _driver.Step();
        Assert.Equal("40", gold.Value);
        save.Runtime.inventory.gold = 45;
        items.NotifyGoldChanged();
        Assert.Contains("+5<", gold.Value);
        // During a transition the jump from 45 to 90 is written without its +45.
        _driver.Find<GameManager>().onTransition = true;
        save.Runtime.inventory.gold = 90;
        items.NotifyGoldChanged();
        Assert.Equal("90", gold.Value);
    }

    [Fact]
    public void The_next_goal_is_seen_while_there_is_one()
    {
        var box = new SceneObject("Goal", _gold.Object.Parent);
        Text line = new SceneObject("description", box).Add(new Text());
        Group group = box.Add(new Group());
        // The display is handed neither text nor group and must find both itself, so they are
        // added before it.
        MilestoneDisplay goal = box.Add(new MilestoneDisplay());
        goal.ShowDescriptionRaw("Find the door");
        Assert.Equal(0, group.alpha);
        goal.SetCampHudVisible(true);
        Assert.Equal((1f, "Find the door"), (group.alpha, line.Value));
        // A key is looked up again when the language changes, though nobody asks the display to
        // show it anew.
        goal.ShowDescriptionKey("UI_No_Key");
        Game.Of<Texts>().Language = "en";
        Assert.Equal("Not enough keys", line.Value);
        // An empty first argument clears the line and hides the group, even though the camp HUD is
        // still set visible.
        goal.Show("", "UI_Skip_Name");
        Assert.Equal((0f, ""), (group.alpha, line.Value));
    }
}
