/*
 * Plays the playground scene the way a player does, with keys, taps and clicks, and checks
 * movement, pausing, sounds, boxes, pots, blows, shots and conditions. Each test starts its own
 * GameDriver, sends input and lets game time pass with Run or StepUntil before it looks at the
 * result. Routes are given as key presses that fit the layout of the scene, so a change of that
 * layout can break them.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PlaygroundTests
{
    [Fact]
    public void The_hero_walks_by_keys_and_by_touch_but_not_in_a_pause()
    {
        using var driver = GameDriver.Start("playground");
        Player hero = driver.Find<Player>();
        Vector2 start = hero.Object.Position;
        driver.Press(Key.D);
        driver.Run(0.5f);
        Assert.Equal(start + Vector2.UnitX, hero.Object.Position);
        // The tap lands two tiles below the hero, but moves it by one: a tap gives a direction,
        // not a goal.
        driver.Tap(driver.Find<Camera>().ToCanvas(hero.Object.Position - new Vector2(0, 2)));
        driver.Run(0.5f);
        Assert.Equal(start + new Vector2(1, -1), hero.Object.Position);

        PlaygroundScreen screen = driver.Find<PlaygroundScreen>();
        driver.Click(screen.pause);
        Assert.True(screen.menu.Object.IsActive);
        driver.Press(Key.D);
        driver.Run(0.5f);
        Assert.Equal(start + new Vector2(1, -1), hero.Object.Position);
        driver.Click(screen.back);
        Assert.False(screen.menu.Object.IsActive);
    }

    [Fact]
    public void Escape_pauses_and_goes_on_and_the_chosen_language_is_kept()
    {
        using var driver = GameDriver.Start("playground");
        PlaygroundScreen screen = driver.Find<PlaygroundScreen>();
        driver.Press(Key.Escape);
        // The pause sets the clock's scale to 0, and the second Escape must set it back to 1.
        Assert.Equal((true, 0), (screen.menu.Object.IsActive, driver.Game.Clock.Scale));
        driver.Click(screen.language);
        Assert.Equal(("en", "en-US"), (Game.Of<Texts>().Language, Game.Of<KeyValueStore>().GetText("pref_locale_code")));
        driver.Press(Key.Escape);
        Assert.Equal((false, 1), (screen.menu.Object.IsActive, driver.Game.Clock.Scale));

        // One press closes one thing.
        driver.Click(screen.popups);
        driver.Run(1);
        driver.Press(Key.Escape);
        driver.Run(1);
        Assert.False(screen.menu.Object.IsActive);
    }

    /// <summary>
    /// Escape is tried twice: with the popup still open, which it must not close, and with all
    /// popups closed by force, when it would otherwise open the pause menu.
    /// </summary>
    [Fact]
    public void Escape_closes_and_opens_nothing_behind_a_lost_connection()
    {
        using var driver = GameDriver.Start("playground");
        driver.Click(driver.Find<PlaygroundScreen>().popups);
        driver.Run(1);
        PlaygroundPopups popups = driver.Find<PlaygroundPopups>();
        driver.Click(popups.offline);
        driver.Press(Key.Escape);
        driver.Run(1);
        Assert.True(popups.IsOpen);
        driver.Find<UIManager>().ForceCloseAll();
        driver.Run(1);
        driver.Press(Key.Escape);
        Assert.False(driver.Find<PlaygroundScreen>().menu.Object.IsActive);
    }

    [Fact]
    public void A_calm_room_leaves_no_garbage()
    {
        using var driver = GameDriver.Start("playground");
        // These two never rest.
        driver.Find<PlaygroundDummy>().Object.Destroy();
        driver.Find<PlaygroundGuard>().Object.Destroy();
        // The first seconds are left out of the count, so that what is only allocated at the start
        // doesn't matter.
        driver.Run(5);
        Assert.Equal(0, Garbage.Of(() => driver.Run(2)));
    }

    [Fact]
    public void Steps_blows_taps_and_foes_are_heard()
    {
        using var driver = GameDriver.Start("playground");
        var heard = new HashSet<string?>();
        // The newest sound is noted at each step, since a later one takes its place. It can be
        // null before the first sound, hence the nullable set.
        driver.Game.StepBegins += () => heard.Add(driver.Find<SoundManager>().NewestSfx?.Name);
        foreach (Key way in new[] { Key.S, Key.S, Key.S, Key.A })
        {
            driver.Press(way);
            driver.Run(0.4f);
        }
        StrikeUntil(driver, Key.A, () => heard.Contains("skeleton/death"));
        driver.Click(driver.Find<PlaygroundScreen>().pause);
        // Subset takes the larger set first: every listed name must have been heard, and other
        // sounds may be among them.
        Assert.Subset(heard, new HashSet<string?> { "warrior/move", "warrior/attack", "skeleton/hit", "UI_PopupSmallOpen" });
    }

    [Fact]
    public void Boxes_are_pushed_and_pots_leave_what_was_in_them()
    {
        using var driver = GameDriver.Start("playground");
        SokobanBox box = driver.Find<SokobanBox>();
        var heard = new HashSet<string?>();
        driver.Game.StepBegins += () => heard.Add(driver.Find<SoundManager>().NewestSfx?.Name);
        Go(Key.W, Key.D, Key.D);
        Assert.Equal(new(5, 9), box.GridPosition);
        // Behind it stands a pot.
        Go(Key.D, Key.D);
        // Both positions are compared, because a blocked push must move neither the box on the
        // grid nor its object in the scene.
        Assert.Equal((new(5, 9), new Vector2(5, 9)), (box.GridPosition, box.Object.Position));

        // This leads round below the box to the tile under the pot at (6, 9). The last W breaks
        // the pot, and the W after the check steps onto the loot and picks it up.
        Go(Key.S, Key.D, Key.D, Key.D, Key.W);
        driver.Run(1);
        ItemEntity loot = driver.Find<ItemEntity>();
        Assert.Equal(new(6, 9), loot.GridPosition);
        Go(Key.W);
        Assert.False(loot.IsActive);
        Assert.Subset(heard, new HashSet<string?> { "World_Pot_Break", "Item_Coin_Drop", "Item_Coin_Pickup" });

        void Go(params Key[] ways)
        {
            foreach (Key way in ways)
            {
                driver.Press(way);
                driver.Run(0.5f);
            }
        }
    }

    [Fact]
    public void A_foe_falls_under_the_blows_of_the_hero()
    {
        using var driver = GameDriver.Start("playground");
        Enemy skeleton = driver.Find<Playground>().Object.Find("skeleton")!.Get<Enemy>()!; // The plan names one.
        // It hurts itself now and then, and each hit shows a number.
        driver.Find<PlaygroundDummy>().Object.Destroy();
        foreach (Key way in new[] { Key.S, Key.S, Key.S, Key.A })
        {
            driver.Press(way);
            driver.Run(0.4f);
        }
        StrikeUntil(driver, Key.A, () => !skeleton.IsAlive);
        driver.Run(2);
        // Everything taken from the pool during the fight must have been given back. The two
        // seconds before leave time for the last effects to end.
        Assert.Equal(0, driver.Game.Pool.Outstanding);
    }

    [Theory]
    [InlineData(Key.Digit1)]
    [InlineData(Key.Digit2)]
    [InlineData(Key.Digit3)]
    public void Shots_hurt_and_hang_in_the_air_while_a_popup_is_open(Key key)
    {
        using var driver = GameDriver.Start("playground");
        Enemy skeleton = driver.Find<Playground>().Object.Find("skeleton")!.Get<Enemy>()!; // The plan names one.
        // Two steps leave some distance to the skeleton, so the shot is still on its way when the
        // popup flag is set.
        foreach (Key step in new[] { Key.A, Key.S })
        {
            driver.Press(step);
            driver.Run(0.5f);
        }
        driver.Press(key);
        ModuleExecutor shot = driver.Find<ModuleExecutor>();
        GameManager.Instance!.onPopupOpen = true; // The scene has one.
        Vector2 place = shot.Object.Position;
        driver.Run(0.5f);
        // Neither the shot nor the skeleton's health may change for half a second. Once the flag
        // is cleared, the same shot must go on, hit and then vanish.
        Assert.Equal((place, skeleton.MaxHp), (shot.Object.Position, skeleton.CurrentHp));
        GameManager.Instance.onPopupOpen = false;
        driver.StepUntil(() => skeleton.CurrentHp < skeleton.MaxHp, maxSeconds: 1);
        driver.StepUntil(() => !shot.IsActive, maxSeconds: 3);
    }

    [Theory]
    [InlineData(Key.Digit2, StatusType.Burn)]
    [InlineData(Key.Digit4, StatusType.Poison)]
    public void Fire_and_poison_hurt_on_after_the_hit(Key key, StatusType status)
    {
        using var driver = GameDriver.Start("playground");
        Enemy skeleton = driver.Find<Playground>().Object.Find("skeleton")!.Get<Enemy>()!; // The plan names one.
        foreach (Key step in new[] { Key.A, Key.S, Key.S })
        {
            driver.Press(step);
            driver.Run(0.4f);
        }
        driver.Press(key);
        driver.StepUntil(() => skeleton.ConditionHandler!.HasStatus(status), maxSeconds: 2); // All foes can have conditions.
        // Health is only noted once no shot is left. A further loss must then come from the
        // condition and not from the hit.
        driver.StepUntil(() => driver.Game.Scenes.Find<ModuleExecutor>() is null, maxSeconds: 4);
        int health = skeleton.CurrentHp;
        driver.StepUntil(() => skeleton.CurrentHp < health, maxSeconds: 2);
    }

    /// <summary>
    /// Strikes in one direction until the condition holds, at most 20 times. The limit turns a
    /// fight that can't be won into a failed test instead of an endless loop, and the last check
    /// also counts what the twentieth blow did.
    /// </summary>
    static void StrikeUntil(GameDriver driver, Key way, Func<bool> happened)
    {
        for (int blow = 0; blow < 20 && !happened(); blow++)
        {
            driver.Press(way);
            driver.Run(0.4f);
        }
        Assert.True(happened());
    }
}
