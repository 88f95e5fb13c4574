/*
 * Checks the life of scene objects and their components: the order of hooks, switching on and off,
 * destruction, references, search, placement and the change of scenes. Every test has its own Game
 * and its own list _calls. Witness components write their name and hook into that list, while
 * Closer, Friend, Spawner and Broken cause trouble from inside a hook. A test changes objects,
 * lets time pass with _game.Step, and compares the list with the order it expects.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class SceneObjectTests : IDisposable
{
    readonly TestLog _log = new();
    readonly Game _game;
    readonly List<string> _calls = [];

    public SceneObjectTests() => _game = new Game(log: _log);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Hooks_run_in_their_order_and_parents_come_first()
    {
        var parent = new SceneObject("parent") { IsOn = false };
        parent.Add(new Witness(_calls));
        new SceneObject("child", parent).Add(new Witness(_calls));
        // Not even Created has run: it waits until the object is on for the first time.
        Assert.Empty(_calls);

        parent.IsOn = true;
        // This marker separates what happens at once when IsOn is set from what waits for the next
        // step.
        _calls.Add("initialize");
        _game.Step();
        parent.IsOn = false;
        parent.Destroy();

        // A hook goes through the whole tree before the next hook begins, so both are created
        // before either is enabled. Only the destroyed hooks run from child to parent.
        Assert.Equal(
            [
                "parent created",
                "child created",
                "parent enabled",
                "child enabled",
                "initialize",
                "parent started",
                "child started",
                "parent update",
                "child update",
                "parent late",
                "child late",
                "parent disabled",
                "child disabled",
                "child destroyed",
                "parent destroyed",
            ],
            _calls
        );
        Assert.False(parent.IsAlive);
    }

    [Fact]
    public void What_starts_in_a_step_moves_from_the_next_one_on()
    {
        new SceneObject("spawner").Add(new Spawner(_calls));
        _game.Step();
        // The spawner adds the object during its own Update in this step. Updating it in the same
        // step would make its first movement depend on who made it.
        Assert.DoesNotContain("spawned update", _calls);
        _game.Step();
        Assert.Contains("spawned update", _calls);
    }

    [Fact]
    public void A_failing_hook_is_logged_and_the_others_go_on()
    {
        var thing = new SceneObject("thing");
        // Added before the Witness, so the exception comes first and would keep the Witness from
        // its update if it were not caught.
        thing.Add(new Broken());
        thing.Add(new Witness(_calls));
        _game.Step();
        Assert.Contains("thing update", _calls);
        Assert.Contains("Update of thing failed: broken", Assert.Single(_log.Errors));
    }

    [Fact]
    public void A_tree_that_is_switched_off_while_it_comes_on_ends_in_order()
    {
        var parent = new SceneObject("parent") { IsOn = false };
        parent.Add(new Witness(_calls));
        // This Closer switches the parent off from its own Enabled, while the tree is still coming
        // on.
        new SceneObject("first", parent).Add(new Closer(parent));
        new SceneObject("second", parent).Add(new Witness(_calls));
        parent.IsOn = true;
        _game.Step();
        _game.Step();
        // The second child was created but never enabled, so it gets no disabled either. The two
        // steps add nothing, since nobody is on any more.
        Assert.Equal(["parent created", "second created", "parent enabled", "parent disabled"], _calls);
    }

    [Fact]
    public void Who_is_switched_off_in_a_step_is_not_updated_in_it()
    {
        var later = new SceneObject("later");
        // With inUpdate the Closer leaves the other on in Enabled and switches it off in each
        // Update. It is added before the Witness, so that it acts before the Witness would have
        // its turn.
        new SceneObject("earlier").Add(new Closer(later, inUpdate: true));
        later.Add(new Witness(_calls));
        _game.Step();
        _game.Step();
        later.IsOn = true;
        _game.Step();
        // In the first step later is started and then switched off before its update. The second
        // step finds it off. Once on again it is enabled but not started a second time, and goes
        // off again without an update.
        Assert.Equal(
            ["later created", "later enabled", "later started", "later disabled", "later enabled", "later disabled"],
            _calls
        );
    }

    [Fact]
    public void Two_that_destroy_each_other_end_once()
    {
        SceneObject body = new("body"),
            shadow = new("shadow");
        body.Add(new Witness(_calls));
        body.Add(new Friend(shadow));
        shadow.Add(new Friend(body));
        // Destroying body destroys shadow from within a hook, and shadow then calls Destroy on
        // body again. That inner call must do nothing, or the hooks would run twice or without
        // end.
        body.Destroy();
        Assert.False(body.IsAlive || shadow.IsAlive);
        Assert.Equal(["body created", "body enabled", "body disabled", "body destroyed"], _calls);
    }

    [Fact]
    public void A_removed_component_reads_as_missing()
    {
        var thing = new SceneObject("thing");
        Ref<Component> meant = thing.Add(new Witness(_calls));
        thing.Remove(meant.Now);
        Assert.Null(meant.Now);
        // The last two entries are enough here, as created and enabled stand before them.
        Assert.Equal(["thing disabled", "thing destroyed"], _calls[^2..]);
    }

    [Fact]
    public void A_reference_means_one_life()
    {
        var thing = new SceneObject("thing");
        Ref<SceneObject> first = thing;
        // Ends what earlier references mean without destroying the object, so first is null while
        // second, taken afterwards, still finds it.
        thing.BeginNextLife();
        Ref<SceneObject> second = thing;
        Assert.Null(first.Now);
        Assert.Same(thing, second.Now);
        var known = new Dictionary<SceneObject, int> { [thing] = 1 };
        thing.Destroy();
        Assert.Null(second.Now);
        // Being destroyed changes neither the equality nor the hash of an object, so dictionaries
        // can still find and remove it.
        Assert.Equal(1, known[thing]);
    }

    [Fact]
    public void Parts_are_found_by_path_name_and_what_they_are()
    {
        var hero = new SceneObject("hero");
        var body = new SceneObject("Body A/B", hero);
        var hand = new SceneObject("Hand (L)", body) { IsOn = false };
        // The name of the body contains a slash itself, so the path cannot simply be split at
        // every slash.
        Assert.Same(hand, hero.Find("Body A/B/Hand (L)"));
        Assert.Same(hand, hero.FindBelow("Hand (L)"));
        // The hand is switched off. The search finds such parts unless it is told not to.
        Assert.Null(hero.FindBelow("Hand (L)", alsoInactive: false));
        Assert.Same(hand, hero.FindBelow(static part => !part.IsOn));
    }

    [Fact]
    public void Places_follow_turned_and_scaled_parents()
    {
        var parent = new SceneObject("parent")
        {
            LocalPosition = new(10, 0),
            LocalAngle = 90,
            LocalScale = new(2, 2),
        };
        var child = new SceneObject("child", parent) { LocalPosition = new(1, 0) };
        // The child's (1, 0) is scaled to (2, 0), turned by 90 degrees to (0, 2) and moved by (10,
        // 0), which gives (10, 2).
        Assert.True(Vector2.Distance(new(10, 2), child.Position) < 1e-4f);
        child.Position = new(10, 4);
        // The way back: (10, 4) less (10, 0) is (0, 4), turned back (4, 0), and halved by the
        // scale (2, 0).
        Assert.True(Vector2.Distance(new(2, 0), child.LocalPosition) < 1e-4f);
    }

    [Fact]
    public void A_held_scene_waits_and_marked_roots_survive()
    {
        var stays = new SceneObject("stays") { StaysOnLoad = true };
        var goes = new SceneObject("goes");
        _game.Scenes.Define("next", () => SceneObject.Detached("next"));
        SceneLoad load = _game.Scenes.Load("next", hold: true);
        _game.Step(5);
        // A held load gets ready but does not switch, so the old scene lives on for as long as it
        // is held.
        Assert.True(load is { IsReady: true, HasEnded: false } && goes.IsAlive);
        SceneLoad unwanted = _game.Scenes.Load("next");
        _game.Step();
        unwanted.Cancel();
        _game.Step();
        // A load cancelled before it was complete counts as ended and leaves both the old scene
        // and the held load alone.
        Assert.True(unwanted is { HasEnded: true, Progress: < 1 } && goes.IsAlive);
        load.IsHeld = false;
        _game.Step();
        Assert.True(load.HasEnded && stays.IsAlive && !goes.IsAlive && _game.Scenes.Active.IsActive);
    }

    class Witness(List<string> calls) : Component
    {
        /// <summary>
        /// Reads the name when the hook runs, and writes into the list of the test itself, so
        /// several witnesses share one order.
        /// </summary>
        void Say(string what) => calls.Add($"{Name} {what}");

        protected override void Created() => Say("created");

        protected override void Enabled() => Say("enabled");

        protected override void Started() => Say("started");

        protected override void Update() => Say("update");

        protected override void LateUpdate() => Say("late");

        protected override void Disabled() => Say("disabled");

        protected override void Destroyed() => Say("destroyed");
    }

    sealed class Spawner(List<string> calls) : Component
    {
        bool _done;

        protected override void Update()
        {
            if (_done)
                return;
            _done = true;
            new SceneObject("spawned").Add(new Witness(calls));
        }
    }

    sealed class Closer(SceneObject other, bool inUpdate = false) : Component
    {
        /// <summary>
        /// Without inUpdate this switches the other off at once; with it, IsOn stays as it was.
        /// </summary>
        protected override void Enabled() => other.IsOn &= inUpdate;

        protected override void Update() => other.IsOn = false;
    }

    sealed class Friend(SceneObject other) : Component
    {
        protected override void Destroyed() => other.Destroy();
    }

    sealed class Broken : Component
    {
        protected override void Update() => throw new InvalidOperationException("broken");
    }
}
