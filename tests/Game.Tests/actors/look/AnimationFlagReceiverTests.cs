/*
 * Checks what an attack clip sets off besides the movement: the red outline that warns of a blow,
 * the shaking camera and a sound. Spawn puts an enemy and registers the shared blow, which the
 * tests then start themselves with PerformAttackAction. The totem attacks on its own instead, and
 * the last test gives a figure a clip written in the test. As these effects pass, the tests look
 * at fixed moments or watch each step.
 */
using Engine;
using Xunit;

public sealed class AnimationFlagReceiverTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so no test sees a blow that another
    /// has used.
    /// </summary>
    readonly AttackData _blow = new()
    {
        damageRate = 1,
        useAnimation = true,
        animName = "Attack",
        animClip = "attack",
    };

    [Fact]
    public void An_enemy_reddens_until_it_strikes()
    {
        using GameDriver driver = GameDriver.Start();
        Enemy enemy = Spawn(driver, "panic");
        Sprite seen = enemy.Renderer;
        Assert.True(enemy.PerformAttackAction(_blow));
        driver.Run(0.05f);
        // The less green, the redder the outline. It must still be above 0.5 at 0.05 s and lower
        // at 0.15 s; at 0.5 s the outline is gone.
        float green = seen.outlineColor.G;
        Assert.True(seen.outlineWidth > 0 && green > 0.5f);
        driver.Run(0.1f);
        Assert.True(seen.outlineWidth > 0 && seen.outlineColor.G < green);
        driver.Run(0.35f);
        Assert.Equal(0, seen.outlineWidth);
    }

    [Fact]
    public void An_enemy_that_is_stopped_before_it_strikes_is_red_no_longer()
    {
        using GameDriver driver = GameDriver.Start();
        Enemy enemy = Spawn(driver, "panic");
        Assert.True(enemy.PerformAttackAction(_blow));
        // Uncancelled, the outline would still be there at 0.15 s, so the cancel falls into the
        // warning.
        driver.Run(0.1f);
        Assert.True(enemy.Renderer.outlineWidth > 0);
        enemy.CancelCurrentAction();
        driver.Run(0.2f);
        Assert.Equal(0, enemy.Renderer.outlineWidth);
    }

    /// <summary>Who was looking at the hero must still see whose blow it was.</summary>
    [Fact]
    public void Around_whoever_has_hurt_the_hero_the_red_stays_for_a_moment()
    {
        using GameDriver driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 3, 5);
        Enemy totem = driver.Put<Enemy>("monster-totem", 3, 3);
        int health = hero.CurrentHp;
        driver.StepUntil(() => hero.CurrentHp < health, maxSeconds: 5);
        // The time counts from the wound: after 0.5 s the outline is still red, after 1.1 s it is
        // gone.
        driver.Run(0.5f);
        Assert.True(totem.Renderer.outlineWidth > 0 && totem.Renderer.outlineColor.R > 0.9f);
        driver.Run(0.6f);
        Assert.Equal(0, totem.Renderer.outlineWidth);
    }

    [Theory]
    [InlineData("magra-spine", true)]
    [InlineData("panic", false)]
    public void Only_a_heavy_blow_shakes_the_camera(string name, bool shakes)
    {
        using GameDriver driver = GameDriver.Start();
        Camera camera = driver.Find<Camera>();
        Assert.True(Spawn(driver, name).PerformAttackAction(_blow));
        bool hasShaken = false;
        // A shake may come and go between two looks, so each step is watched. At the end the
        // camera must be back in its place in both cases.
        for (int step = 0; step < 150; step++)
        {
            driver.Step();
            hasShaken |= camera.Shift != default;
        }
        Assert.Equal((shakes, default), (hasShaken, camera.Shift));
    }

    /// <summary>A clip says how long the room shakes, and names a sound that only this clip has.</summary>
    [Fact]
    public void A_clip_can_say_more_than_a_word()
    {
        // The shake begins at 0.1 s and lasts 0.5 s, until 0.6 s, which is longer than the clip
        // itself. Hence the looks at 0.45 s, when the camera is shifted, and at 0.65 s, when it is
        // still.
        const string Words = """
            { "build": "words", "parts": [], "clips": {
                "idle": { "length": 1, "loop": true, "parts": {} },
                "attack": { "length": 0.5, "parts": {}, "events": [
                    { "at": 0.1, "raise": "shake", "value": 1, "seconds": 0.5 },
                    { "at": 0.1, "raise": "sound", "name": "flyer/hoot" }] } } }
            """;
        using GameDriver driver = GameDriver.Start();
        Enemy enemy = Spawn(driver, "panic");
        ((Figure)enemy.Renderer).picture = new("words", default, null, null, new("words", new(Words), [], []));
        Camera camera = driver.Find<Camera>();
        // Setting the flag plays the clip without a real attack, so sound and shake can come from
        // the clip alone.
        enemy.Animator.SetBool(CharacterAnimID.Attack, true);
        driver.Run(0.15f);
        Assert.Equal("flyer/hoot", driver.NewestSound);
        driver.Run(0.3f);
        Assert.NotEqual(default, camera.Shift);
        driver.Run(0.2f);
        Assert.Equal(default, camera.Shift);
    }

    /// <summary>
    /// Registers the same object that the tests later pass to PerformAttackAction.
    /// </summary>
    Enemy Spawn(GameDriver driver, string name)
    {
        Enemy enemy = driver.Put<Enemy>(name, 3, 3);
        enemy.AttackSystem.RegisterAttack(AttackType.Action, _blow);
        return enemy;
    }
}
