/*
 * Checks that objects made from a template are reset, queued and counted correctly when they go
 * back to a pool and come out again. The constructor plants one XML template, a Spark of scale 2
 * with a child Glow, and reads it into _spark. The tests take copies with Pool.Get or Pool.GetIn,
 * give them back with Pool.Return, and read the counts from _game.Pool. The Spark component keeps
 * its own record of where it was enabled and how often it started, which outlasts a single life.
 */
using System.Collections;
using System.Numerics;
using Engine;
using Xunit;

public sealed class PoolTests : IDisposable
{
    readonly PlantedContent _folder = new();
    readonly TestLog _log = new();
    readonly Game _game;
    readonly Template _spark;

    public PoolTests()
    {
        _game = new Game(log: _log);
        _spark = _folder
            .With(
                "fx/spark.xml",
                """
                <Object name="Spark" scale="2"><Spark power="3"/><Object name="Glow" position="0 1"/></Object>
                """
            )
            .Read(new TemplateFormat())
            .Get<Template>("spark");
    }

    public void Dispose()
    {
        // The log is read last, so an error that is logged while the game shuts down fails the
        // test too.
        _game.Dispose();
        _folder.Dispose();
        Assert.Empty(_log.Errors);
    }

    [Fact]
    public void Games_that_make_their_first_thing_at_once_get_it_back_from_their_pools()
    {
        const int Games = 4,
            Kinds = 100;
        for (int i = 0; i < Kinds; i++)
            _folder.With($"fx/kind{i}.xml", "<Object name=\"Kind\"/>");
        Template[] kinds = [.. _folder.Read(new TemplateFormat()).All<Template>()];
        int remade = 0;
        // All four threads meet here before each Get, so they make the first object of a kind at
        // the same moment. Each must signal twice per kind, or the others wait forever.
        using var together = new Barrier(Games);
        var threads = new Thread[Games];
        for (int i = 0; i < Games; i++)
        {
            threads[i] = new Thread(Play);
            threads[i].Start();
        }
        foreach (Thread thread in threads)
            thread.Join();
        Assert.Equal(0, remade);

        void Play()
        {
            using var game = new Game();
            // Pool.Get is handed no game, so each thread enters its own before it takes anything.
            game.Enter();
            foreach (Template kind in kinds)
            {
                together.SignalAndWait();
                SceneObject first = Pool.Get(kind, default);
                Pool.Return(first);
                together.SignalAndWait();
                if (Pool.Get(kind, default) != first)
                    Interlocked.Increment(ref remade);
            }
            game.Leave();
        }
    }

    [Fact]
    public void Each_life_begins_as_the_file_says_and_ends_all_references_to_it()
    {
        SceneObject first = Pool.Get(_spark, new(3, 4), 90);
        var meant = new Ref<SceneObject>(first);
        Spark spark = first.Get<Spark>();
        Assert.Equal(
            (true, new Vector2(3, 4), 90f, new Vector2(2)),
            (first.IsActive, first.Position, first.Angle, first.LocalScale)
        );
        _game.Step();
        _game.Step();
        // From here on all that the file or the Get had set is spoiled: power, the place of Glow,
        // the parent and the scale. Whatever is not reset shows up in the second life.
        spark.power = 9;
        first.Find("Glow").LocalPosition = default;
        var hand = new SceneObject("Hand") { LocalPosition = new(7, 7) };
        first.SetParent(hand);
        first.LocalScale = new(5);

        Pool.Return(first);
        // The reference reads as null although the object still exists: a return ends the life
        // that it meant.
        Assert.Equal((false, null, 0), (first.IsActive, meant.Now, _game.Pool.Outstanding));

        SceneObject second = Pool.Get(_spark, Vector2.One);
        Assert.Same(first, second);
        Assert.Equal(
            (Vector2.One, 0f, new Vector2(2), 3, Vector2.UnitY),
            (second.Position, second.Angle, second.LocalScale, spark.power, second.Find("Glow").LocalPosition)
        );
        // Enabled already sees the new place, so the position is set before the object comes on.
        // The move to the hand at (7, 7) adds no entry.
        Assert.Equal([new(3, 4), Vector2.One], spark.PlacesWhenEnabled);
        _game.Step();
        _game.Step();
        // Two steps in each life, yet one start in each: Started runs again after a return, but
        // not again in the second step.
        Assert.Equal(2, spark.Starts);
    }

    [Fact]
    public void One_that_is_taken_into_a_hand_lies_there_in_its_own_size()
    {
        var hand = new SceneObject("Hand") { LocalPosition = new(7, 7) };
        SceneObject held = Pool.GetIn(_spark, hand);
        // The scale is 1 here and not the 2 of the file, which Pool.Get keeps.
        Assert.Equal((hand, new Vector2(7, 7), Vector2.One), (held.Parent, held.Position, held.LocalScale));
    }

    [Fact]
    public void The_one_that_waits_longest_comes_first_and_a_second_return_changes_nothing()
    {
        SceneObject a = Pool.Get(_spark, default),
            b = Pool.Get(_spark, default),
            c = Pool.Get(_spark, default);
        Pool.Return(a);
        Pool.Return(b);
        // This second return of a only logs a warning. The queue stays a, b and then c, with 3
        // idle and not 4.
        Pool.Return(a);
        Pool.Return(c);
        Assert.Single(_log.Warnings);
        Assert.Equal((0, 3), (_game.Pool.Outstanding, _game.Pool.Idle));
        // An idle object may be destroyed from outside. The pool then skips it, so three Gets give
        // a, c and a new one.
        b.Destroy();

        SceneObject[] again = [Pool.Get(_spark, default), Pool.Get(_spark, default), Pool.Get(_spark, default)];
        Assert.Equal([a, c], again[..2]);
        Assert.DoesNotContain(again[2], new[] { a, b, c });

        var stranger = new SceneObject("Stranger");
        // What came from no pool is destroyed when it is returned, and the count of 3 stays as it
        // was.
        Pool.Return(stranger);
        Assert.Equal((false, 3), (stranger.IsAlive, _game.Pool.Outstanding));
        a.Destroy();
        Assert.Equal(2, _game.Pool.Outstanding);
    }

    [Fact]
    public void What_outlived_a_clearing_is_not_counted_among_those_taken_since()
    {
        SceneObject old = Pool.GetIn(_spark, new SceneObject("Hand"));
        _game.Pool.Clear();
        Pool.Get(_spark, default);
        // Clear has forgotten this object, so its return must not lower the 1 that stands for the
        // object taken afterwards.
        Pool.Return(old);
        Assert.Equal((_spark, 1), Assert.Single(_game.Pool.Templates));
        Assert.Equal(1, _game.Pool.Outstanding);
    }

    [Fact]
    public void An_object_that_returns_itself_is_kept_back_until_its_routine_is_over()
    {
        SceneObject ending = Pool.Get(_spark, default);
        Spark spark = ending.Get<Spark>();
        spark.Run(spark.Co_End(_spark));
        _game.Step();
        _game.Step();
        // The routine took this one while it was still running on the returned object, so the pool
        // had to give it another.
        Assert.NotSame(ending, spark.Next);
        Assert.Same(ending, Pool.Get(_spark, default));
    }

    [Fact]
    public void Objects_from_before_a_saved_change_are_not_used_again()
    {
        ContentReader reader = _folder.Reader(new TemplateFormat());
        Template spark = reader.Read().Get<Template>("spark");
        SceneObject old = Pool.Get(spark, Vector2.Zero);
        Pool.Return(old);
        _folder.With("fx/spark.xml", """<Object name="Spark"><Spark power="8"/></Object>""");
        Assert.Empty(reader.ReadAgain("fx/spark.xml").Mistakes);
        // The same Template now makes objects with power 8. The tuple is evaluated from left to
        // right, so IsAlive is read after the Get.
        Assert.Equal((8, false), (Pool.Get(spark, Vector2.Zero).Get<Spark>()?.power, old.IsAlive));
    }

    [Fact]
    public void Once_warm_a_thousand_lives_leave_no_garbage()
    {
        var playing = new SceneObject[20];
        Live(500);
        // 50 rounds of 20 objects are the thousand lives. The 500 rounds before have already
        // filled the pool.
        Assert.Equal(0, Garbage.Of(() => Live(50)));

        void Live(int rounds)
        {
            for (int round = 0; round < rounds; round++)
            {
                for (int i = 0; i < playing.Length; i++)
                    playing[i] = Pool.Get(_spark, new(i, round));
                foreach (SceneObject thing in playing)
                    Pool.Return(thing);
            }
        }
    }
}

public sealed class Spark : Component
{
    /// <summary>
    /// Filled from the power attribute in the XML, so a new name here needs the same name there.
    /// </summary>
    public int power;

    /// <summary>With room for more lives than any test has, or the list itself would leave garbage.</summary>
    public List<Vector2> PlacesWhenEnabled { get; } = new(20000);

    public int Starts { get; private set; }
    public SceneObject? Next { get; private set; }

    /// <summary>
    /// Returns its own object while it still runs on it, then takes another at once, the moment at
    /// which a reuse would do harm.
    /// </summary>
    public IEnumerator Co_End(Template template)
    {
        yield return null;
        Pool.Return(Object);
        Next = Pool.Get(template, default);
    }

    protected override void Enabled() => PlacesWhenEnabled.Add(Object.Position);

    protected override void Started() => Starts++;
}
