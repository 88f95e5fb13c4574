/*
 * Drives the small components that change how things look: sorting by height, light colour, torch
 * flicker, dye, rotation, idle fidgets and particles. Each test makes its components on a fresh
 * floor, moves the game on with Step or Run, and then reads the sprite, light or object. A test
 * that pauses the clock passes itself as the holder and has to release the clock with the same
 * holder.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class WorldSpriteTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    /// <summary>
    /// xUnit builds the class anew for each test, so each starts from the same seed and the random
    /// results repeat.
    /// </summary>
    public WorldSpriteTests() => _ground.Game.Add<IChance>(new SeededChance(1));

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(2.5f, 2)]
    [InlineData(3.5f, 4)]
    [InlineData(-0.4f, 0)]
    public void Free_things_sort_among_those_on_cells(float y, int row)
    {
        var sprite = new Sprite { order = 3 };
        WorldSpaceSpriteSortingByY sorting = _ground.Make(
            new WorldSpaceSpriteSortingByY { sortLayer = SortingOrder.Player },
            sprite
        );
        sorting.Object.Position = new(0, y);
        _ground.Game.Step();
        // The sprite keeps its own 3 on top of the order of the row. The cases pin the rounding:
        // 2.5 gives row 2 and 3.5 gives row 4, so halves go to the even row, and -0.4 gives row 0.
        Assert.Equal(3 + SortingOrder.Player.InRow(row), sprite.order);
    }

    [Fact]
    public void A_thing_takes_the_colour_of_the_light_step_by_step()
    {
        _ground.Game.Drawing.Dark = new(0.5f, 0.5f, 0.5f);
        var sprite = new Sprite { tint = new(1, 1, 1, 0.3f) };
        var wall = new SightBlocker();
        // The speed is half the step rate, so each step closes half of the gap. The shadow colour
        // has blue in it, which is why blue ends at 0.8125 while red and green reach 0.625; alpha
        // stays at 0.3.
        _ground.Make(
            new SpriteColorByVisibility { transitionSpeed = Clock.StepsPerSecond / 2f, shadowColor = new(0, 0, 0.5f) },
            sprite,
            wall
        );
        _ground.Game.Step();
        _ground.Game.Step();
        // Half of the way from 1 to 0.5, then half of what is left.
        Near(new(0.625f, 0.625f, 0.8125f, 0.3f), sprite.tint);
        Assert.False(wall.IsActive);

        // A puzzle is seen as a whole.
        (GameManager game, float height) = (_ground.Manager<GameManager>(), _ground.Find<Camera>().heightInCells);
        // The room counts as a puzzle here by its type and the running state alone; no game mode
        // is set.
        game.SetState(GameManager.GameState.InRun);
        game.CurrentRoom = _ground.MakeRoom(RoomType.Sokoban);
        _ground.Game.Step();
        _ground.Game.Step();
        Near(new(1, 1, 1, 0.3f), sprite.tint);
        Assert.Equal(Color.White, _ground.Game.Drawing.Dark);
        game.CurrentRoom = null;
        _ground.Game.Step();
        // One step without the room brings back both the darkness and the camera height noted
        // before it.
        Assert.Equal(
            (new Color(0.5f, 0.5f, 0.5f), height),
            (_ground.Game.Drawing.Dark, _ground.Find<Camera>().heightInCells)
        );
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_torch_breathes_within_its_bounds_and_stops_at_rest(bool shakes)
    {
        // The base radius of 2 with multipliers 0.5 and 1.5 gives the bounds 1 and 3 checked
        // below.
        var light = new RoomLight { radius = 2 };
        LightSpriteTorchFlicker torch = _ground.Make(
            new LightSpriteTorchFlicker
            {
                shakeRadius = shakes,
                radiusMinMultiplier = 0.5f,
                radiusMaxMultiplier = 1.5f,
            },
            light
        );
        HashSet<float> seen = [];
        for (int i = 0; i < 60; i++)
        {
            _ground.Run(0.1f);
            Assert.InRange(light.radius, 1, 3);
            seen.Add(light.radius);
        }
        // Sixty samples must give more than 30 different radii when shaking, and no more than 30
        // when not.
        Assert.Equal(shakes, seen.Count > 30);
        // Many values could still lie close together, so the spread must also exceed a quarter of
        // the base radius.
        Assert.True(!shakes || seen.Max() - seen.Min() > 0.5f);
        // A second of flicker must leave no garbage, since it runs on every step.
        Assert.Equal(0, Garbage.Of(() => _ground.Run(1)));
        torch.IsOn = false;
        // Switching the torch off gives the light its base radius back, whatever the flicker had
        // reached.
        Assert.Equal(2, light.radius);
    }

    [Fact]
    public void A_dye_reaches_hidden_parts_and_leaves_the_tint_alone()
    {
        Sprite outer = new() { tint = Color.Clear },
            inner = new(),
            other = _ground.Make(new Sprite());
        TintSetter setter = _ground.Make(new TintSetter { tint = Color.Parse("#ff0000") }, outer);
        // Added after the setter was made, and switched off, so the next Apply has to find it
        // among hidden children.
        new SceneObject("part", setter.Object) { IsOn = false }.Add(inner);
        setter.Apply();
        Assert.Equal((setter.tint, setter.tint, Color.Clear), (outer.dye, inner.dye, outer.tint));

        // The variable outer now holds a new sprite on the setter's own object. It stays white
        // because a target list replaces the search through the object's own sprites.
        _ground.Make(new TintSetter { tint = setter.tint, targetRenderers = [other] }, outer = new Sprite());
        Assert.Equal((Color.White, setter.tint), (outer.dye, other.dye));
    }

    [Fact]
    public void Turning_follows_game_time()
    {
        Rotator rotator = _ground.Make(new Rotator { rotationSpeed = new(0, 180, 90) });
        _ground.Run(1);
        // Turning about Y is shown by squeezing the width: half a turn mirrors it to -1. Turning
        // about Z is the object's angle.
        Assert.Equal(
            (90f, -1f, 1f),
            (
                MathF.Round(rotator.Object.LocalAngle, 2),
                MathF.Round(rotator.Object.LocalScale.X, 2),
                rotator.Object.LocalScale.Y
            )
        );
        Clock.Pause(this);
        _ground.Run(1);
        Clock.Release(this);
        Assert.Equal(90, rotator.Object.LocalAngle, 2);
    }

    [Fact]
    public void Only_the_idle_loop_picks_the_next_fidget()
    {
        // Both states carry the randomizer, so the difference must come from the state and not
        // from where the behaviour hangs.
        var machine = new AnimatorMachine
        {
            parameters =
            [
                new()
                {
                    name = "idleRandom",
                    kind = AnimatorParameterKind.Int,
                    value = 7,
                },
            ],
            states =
            [
                new() { name = "Walk", behaviours = [new IdleRandomizer()] },
                new() { name = "IdleLoop", behaviours = [new IdleRandomizer()] },
            ],
        };
        Animator animator = _ground.Make(new Animator { machine = machine });
        animator.Play("IdleLoop");
        // Entering the idle loop leaves the starting value alone; a pick shows once the loop has
        // been left for Walk.
        Assert.Equal(7, animator.GetInt("idleRandom"));
        int[] picked = new int[3];
        for (int i = 0; i < 1000; i++)
        {
            animator.Play("Walk");
            // The array has three places, so a pick outside 0 to 2, or the untouched 7, would
            // throw here.
            picked[animator.GetInt("idleRandom")]++;
            animator.Play("IdleLoop");
        }
        // Of 1000 picks about 600 should be 0 and about 200 should be 1, which leaves about 200
        // for 2.
        Assert.InRange(picked[0], 550, 650);
        Assert.InRange(picked[1], 150, 250);
    }

    [Theory]
    [InlineData(false, 1, 0)]
    [InlineData(true, 0, 1)]
    public void Sparks_fly_as_their_object_is_turned_if_they_shall(bool turns, float x, float y)
    {
        // Fixed ranges leave nothing to chance: one spark, one unit per second, straight along
        // angle 0, living longer than the test runs.
        var ahead = new ParticleEffect
        {
            burst = 1,
            life = new(9, 9),
            speed = new(1, 1),
            angle = new(0, 0),
        };
        Particles flying = _ground.Make(new Particles { effect = ahead, turnsWithObject = turns });
        flying.Object.Angle = 90;
        _ground.Run(1);
        var (list, view) = (new SpriteList(), new View(default, 100));
        flying.Draw(list, view);
        Vector2 seen = new(list.Sprites[0].X, list.Sprites[0].Y);
        // After one second the spark is one unit from the object: at (1, 0) if it ignores the
        // quarter turn, at (0, 1) if it follows. The expected point goes through the same view, as
        // the sprite list holds view coordinates.
        Assert.True(Vector2.Distance(view.ToList(new(x, y)), seen) < 1);
    }

    [Fact]
    public void An_effect_goes_when_it_is_over()
    {
        var sparks = new ParticleEffect { burst = 3, life = new(0.5f, 0.5f) };
        // One ends with its particles, one after a fixed time, and one waits for a call although
        // its lifetime is 0.
        AutoReturnToPool flying = _ground.Make(new AutoReturnToPool(), new Particles { effect = sparks }),
            waiting = _ground.Make(new AutoReturnToPool { lifeTime = 1 }),
            kept = _ground.Make(
                new AutoReturnToPool { condition = AutoReturnToPool.ReturnCondition.ManualOnly, lifeTime = 0 }
            );
        _ground.Run(0.4f);
        Assert.True(flying.IsAlive);
        // The sparks live 0.5 seconds: the object is still there at 0.4 and gone at 0.6.
        _ground.Run(0.2f);
        Assert.False(flying.IsAlive);

        // Effects end in a pause too, or they would gather behind a menu.
        Clock.Pause(this);
        // The waiting one has used 0.6 of its second before the pause, so it lives at 0.9 and is
        // gone at 1.1.
        _ground.Run(0.3f);
        Assert.True(waiting.IsAlive);
        _ground.Run(0.2f);
        Clock.Release(this);
        Assert.Equal((false, true), (waiting.IsAlive, kept.IsAlive));
    }

    Clock Clock => _ground.Game.Clock;

    static void Near(Color expected, Color found)
    {
        foreach (
            (float a, float b) in new[]
            {
                (expected.R, found.R),
                (expected.G, found.G),
                (expected.B, found.B),
                (expected.A, found.A),
            }
        )
            Assert.Equal(a, b, 4);
    }
}
