/*
 * A dummy with a sprite is hit, healed, faded, tinted and killed, and the tests read what a player
 * would see of it: numbers, flashes, colours, facing and the health bar. The constructor builds it
 * by hand from scene objects and puts a recording manager in the place of the one that shows
 * damage numbers. Effects that take time are checked by running the ground for a moment and
 * reading the sprite or the bar again.
 */
using Engine;
using Xunit;
using static Fighters;

public sealed class PresentationTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    readonly Numbers _numbers;
    readonly Sprite _sprite = new();
    readonly Dummy _body;

    public PresentationTests()
    {
        // The real manager shows the numbers, this one writes them down.
        DamageNumberManager.ResetStatic();
        _numbers = new SceneObject("Numbers").Add(new Numbers());
        // The object stays off until its character and sprite are attached and completed. Only
        // then is it switched on and initialized on a cell, and the faction is set last, on the
        // finished body.
        var at = new SceneObject("Dummy") { IsOn = false };
        _body = at.Add(new Dummy());
        new SceneObject("Sprite", at).Add(_sprite);
        Bodies.Complete(at);
        at.IsOn = true;
        Assert.True(_body.Initialize(_ground[1, 1]));
        _body.HealthSystem.ChangeFaction(Faction.Enemy);
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Losses_and_gains_fly_up_as_numbers()
    {
        _body.HealthSystem.AddShield(10);
        _body.HealthSystem.TakeDamage(Hit(30));
        _body.HealthSystem.Heal(15);
        // The shield of 10 takes its part of the 30 first, so 20 go to the health, and both parts
        // get a number of their own. The "i" marks the shield icon.
        Assert.Equal(["Shield Plus 10 i", "Normal None 20", "Shield None 10 i", "Heal Plus 15"], _numbers.Shown);
        _numbers.Shown.Clear();
        _body.HealthSystem.ChangeFaction(Faction.Player);
        _body.HealthSystem.TakeDamage(new DamageInfo { DamageAmount = 5, IsCritical = true });
        // On the hero's side the style for losses of the player is used, even though the hit is
        // critical.
        Assert.Equal(["PlayerDamage Minus 5"], _numbers.Shown);
    }

    /// <summary>
    /// Somebody who strikes from below or above stands where the numbers would fly up. Those of a foe then fly to the
    /// right of both, and those of a hero to the left.
    /// </summary>
    [Theory]
    [InlineData(Faction.Enemy, 0, 1, 1)]
    [InlineData(Faction.Player, 0, -1, -1)]
    [InlineData(Faction.Enemy, 1, 0, 0)]
    public void In_a_column_numbers_fly_beside_both(Faction side, int x, int y, int flies)
    {
        _body.HealthSystem.ChangeFaction(side);
        _body.HealthSystem.TakeDamage(new DamageInfo { DamageAmount = 5, IncomingDirection = new(x, y, 0) });
        // The distance to the body is rounded to whole cells: 1 is to the right, -1 to the left
        // and 0 keeps the column. Exactly one number may appear.
        Assert.Equal(flies, MathF.Round(Assert.Single(_numbers.Places).X - _body.Object.Position.X));
    }

    [Fact]
    public void Each_life_hears_of_a_hit_once()
    {
        // The body is initialized three times more without dying in between. If a life left its
        // listener behind, the hit below would be written down several times.
        for (int life = 0; life < 3; life++)
            Assert.True(_body.Initialize(_ground[2, life]));
        _body.HealthSystem.TakeDamage(Hit(30));
        Assert.Equal(["Normal None 30"], _numbers.Shown);
        _body.HealthSystem.ForceKill();
        Assert.Equal((true, null), (_body.IsDie, _body.ThisGrid));
    }

    [Fact]
    public void A_hit_blinks_twice()
    {
        _body.HealthSystem.TakeDamage(Hit(1));
        // The first flash is there at once, without a step of the game. It is gone after 0.1
        // seconds, back at 0.23 and gone for good by 0.58.
        Assert.Equal(0.75f, _sprite.flash);
        _ground.Run(0.1f);
        Assert.Equal(0, _sprite.flash);
        _ground.Run(0.13f);
        Assert.Equal(0.75f, _sprite.flash);
        _ground.Run(0.35f);
        Assert.Equal(0, _sprite.flash);
    }

    [Fact]
    public void Faded_out_it_comes_back_where_that_was_asked_for()
    {
        // Alpha falls from 1 to 0 in 0.2 seconds, so it is about 0.5 after half of that. The way
        // back isn't immediate: full white is expected only 0.25 seconds later.
        _body.FadeOut(0.2f, restoreToInitial: true);
        _ground.Run(0.1f);
        Assert.Equal(0.5f, _sprite.tint.A, 1);
        _ground.Run(0.1f);
        Assert.InRange(_sprite.tint.A, 0, 0.15f);
        _ground.Run(0.25f);
        Assert.Equal(Color.White, _sprite.tint);
    }

    [Fact]
    public void Death_ends_all_colours()
    {
        // With restore switched off the outline wouldn't go back by itself, and the tint is only
        // halfway through its second, so it is the death that has to clear both.
        _body.ChangeOutLineColorForEnemy(new Color(0, 0, 0), new Color(1, 0, 0), 1, restore: false);
        _body.TintTo(new Color(0, 0, 1), 1);
        _ground.Run(0.5f);
        Assert.NotEqual(0, _sprite.outlineWidth);
        Assert.NotEqual(Color.White, _sprite.tint);
        _body.Die();
        _ground.Run(0.1f);
        Assert.Equal(0, _sprite.outlineWidth);
        Assert.Equal(Color.White, _sprite.tint);
    }

    [Fact]
    public void It_looks_to_the_side_first()
    {
        // The other one is one column to the left and two rows away, and the side still wins over
        // the longer distance.
        _body.LookAtCharacter(_ground.Put(new Dummy(), 0, 3));
        Assert.Equal((Direction.Left, 1f), (_body.Direction, _body.ChildTransform.LocalScale.X));
        // A scale of 1 faces left and -1 faces right. Up has no side of its own, so the picture
        // keeps facing right from DownRight.
        _body.Direction = Direction.DownRight;
        _body.Direction = Direction.Up;
        Assert.Equal(-1, _body.ChildTransform.LocalScale.X);
    }

    [Fact]
    public void The_bar_over_it_shows_what_is_left_and_hides_after_three_seconds()
    {
        HpBarBehaviour bar = GiveBar(out Bar front, out Bar back);
        // Each life of a body begins it anew.
        bar.Initialize(_body.HealthSystem);
        Assert.Equal(0, front.tint.A);

        _body.HealthSystem.TakeDamage(Hit(75));
        // A loss of 75 out of 100 leaves 0.25, which the front shows in the same moment as it
        // becomes visible.
        Assert.Equal((0.25f, 1f), (front.size.X, front.tint.A));
        // What was lost shrinks slowly behind it.
        Assert.Equal(1, back.size.X);
        _ground.Run(2);
        Assert.InRange(back.size.X, 0.3f, 0.4f);

        // The second hit starts the three seconds anew: 4.9 seconds after the first hit the bar is
        // still there, and 3.1 after the second it is hidden.
        _body.HealthSystem.TakeDamage(Hit(5));
        _ground.Run(2.9f);
        Assert.Equal(1, front.tint.A);
        _ground.Run(0.2f);
        Assert.Equal(0, front.tint.A);
    }

    [Fact]
    public void After_another_room_the_bar_is_hidden_until_the_next_hit()
    {
        GiveBar(out Bar front, out _);
        _body.HealthSystem.TakeDamage(Hit(85));
        _body.Object.IsOn = false;
        _body.Object.IsOn = true;
        // Switching off and on hides the bar but keeps its length, 15 of 100, so the next hit
        // continues from there to 0.1.
        Assert.Equal((0.15f, 0f), (front.size.X, front.tint.A));
        _body.HealthSystem.TakeDamage(Hit(5));
        Assert.Equal((0.1f, 1f), (front.size.X, front.tint.A));
    }

    [Fact]
    public void In_a_new_life_the_bar_shows_at_once_what_the_first_hit_takes()
    {
        HpBarBehaviour bar = GiveBar(out Bar front, out Bar back);
        _body.HealthSystem.TakeDamage(Hit(90));
        // The new life starts with full health while the bar behind was still shrinking from the
        // loss of 90. It has to be full again, or it would hide the 25 just lost.
        Assert.True(_body.Initialize(_ground[2, 1]));
        bar.Initialize(_body.HealthSystem);
        _body.HealthSystem.TakeDamage(Hit(25));
        Assert.Equal((0.75f, 1f), (front.size.X, back.size.X));
    }

    /// <summary>
    /// Front and back are children of the body, while the behaviour sits on the body itself. It is
    /// bound to the health here, so a test only needs to call Initialize again for a new life.
    /// </summary>
    HpBarBehaviour GiveBar(out Bar front, out Bar back)
    {
        front = new SceneObject("Front", _body.Object).Add(new Bar());
        back = new SceneObject("Back", _body.Object).Add(new Bar());
        HpBarBehaviour bar = _body.Object.Add(
            new HpBarBehaviour
            {
                hpBar = front,
                hpBarBack = back,
                frame = new(),
                backGround = new(),
            }
        );
        bar.Initialize(_body.HealthSystem);
        return bar;
    }

    /// <summary>
    /// Overrides the showing of a number and keeps its text and its place at the same index of two
    /// lists.
    /// </summary>
    sealed class Numbers : DamageNumberManager
    {
        public List<string> Shown { get; } = [];
        public List<System.Numerics.Vector3> Places { get; } = [];

        public override void ShowNumber(DamageNumberRequest request)
        {
            Shown.Add($"{request.Style} {request.Symbol} {request.Value}{(request.AppendShieldIcon ? " i" : "")}");
            Places.Add(request.WorldPosition);
        }
    }
}
