/*
 * Puts shapes into a game, steps it by hand and compares who was told of a meeting or a parting.
 * Make adds a named box at a place, and Listen writes its events to _calls as "a meets b" or "a
 * leaves b". Where whole lists are compared they are sorted first, so the order in which the two
 * sides are told doesn't matter. The boxes are 1 wide, as the expected distances show.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ContactsTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    readonly List<string> _calls = [];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Each_side_is_told_once_when_they_meet_and_once_when_they_part()
    {
        BoxShape sword = Make("sword", new(0, 0)),
            ghoul = Make("ghoul", new(0.5f, 0));
        _game.Step(3);
        // Three steps have passed, yet the meeting is told once to each side.
        Assert.Equal(["ghoul meets sword", "sword meets ghoul"], _calls.Order());
        Assert.Same(ghoul, Assert.Single(sword.Touching));
        _calls.Clear();
        ghoul.Object.LocalPosition = new(5, 0);
        _game.Step(3);
        Assert.Equal(2, _calls.Count(call => call.Contains("leaves")));
    }

    [Fact]
    public void A_shape_that_is_switched_on_over_another_meets_it_in_the_next_step()
    {
        BoxShape area = Make("area", Vector2.Zero);
        Make("ghoul", Vector2.Zero);
        area.Object.IsOn = false;
        _game.Step(2);
        Assert.Empty(_calls);
        area.Object.IsOn = true;
        _game.Step();
        Assert.Contains("area meets ghoul", _calls);
    }

    [Fact]
    public void Whoever_goes_at_the_meeting_hears_nothing_of_the_parting()
    {
        BoxShape area = Make("area", Vector2.Zero),
            ghoul = Make("ghoul", Vector2.Zero);
        area.ContactBegan += _ => area.Object.IsOn = false;
        _game.Step();
        Assert.Contains("area meets ghoul", _calls);
        _calls.Clear();
        _game.Step(3);
        Assert.DoesNotContain(_calls, call => call.StartsWith("area", StringComparison.Ordinal));
        Assert.Empty(ghoul.Touching);
    }

    /// <summary>
    /// The coin lies once to the left and once to the right of the ghoul, so the result can't hang
    /// on which of them comes first along the axis.
    /// </summary>
    [Theory]
    [InlineData(-0.2f)]
    [InlineData(0.2f)]
    public void Who_switches_itself_off_at_the_meeting_was_met_all_the_same(float at)
    {
        Make("ghoul", Vector2.Zero);
        BoxShape coin = Make("coin", new(at, 0));
        coin.ContactBegan += _ => coin.IsOn = false;
        _game.Step(3);
        Assert.Equal(["coin meets ghoul", "ghoul leaves coin", "ghoul meets coin"], _calls.Order());
    }

    /// <summary>
    /// An unturned box reaches 0.5 to the side and one turned by 45 degrees about 0.71. Together
    /// that is 1.21, so 1.1 apart they meet and 1.3 apart they do not.
    /// </summary>
    [Theory]
    [InlineData(1.1f, 45, true)]
    [InlineData(1.1f, 0, false)]
    [InlineData(1.3f, 45, false)]
    public void Boxes_can_be_turned(float distance, float angle, bool meet)
    {
        BoxShape still = Make("still", Vector2.Zero);
        Make("turned", new(distance, 0)).angle = angle;
        _game.Step();
        Assert.Equal(meet, still.Touching.Count == 1);
    }

    [Fact]
    public void Layers_that_are_kept_apart_meet_only_others()
    {
        _game.Contacts.KeepApart("Foe", "Foe");
        foreach (string name in (string[])["foe", "other foe"])
        {
            var thing = new SceneObject(name) { IsOn = false };
            Listen(thing.Add(new CircleShape { layer = "Foe" }));
            thing.IsOn = true;
        }
        _game.Step();
        Assert.Empty(_calls);
        // The hero keeps the default layer, so KeepApart doesn't concern it and it meets both
        // foes.
        Make("hero", Vector2.Zero);
        _game.Step();
        Assert.Equal(
            ["foe meets hero", "hero meets foe", "hero meets other foe", "other foe meets hero"],
            _calls.Order(StringComparer.Ordinal)
        );
    }

    [Fact]
    public void Nobody_meets_in_a_pause_nor_whoever_is_gone_before_the_step()
    {
        Make("gone", Vector2.Zero).Object.Destroy();
        Make("hero", Vector2.Zero);
        _game.Clock.Pause(this);
        Make("late", Vector2.Zero);
        _game.Step(2);
        Assert.Empty(_calls);
        // The same object that paused the clock lets it go again, and the box made in the pause is
        // met in the next step.
        _game.Clock.Release(this);
        _game.Step();
        Assert.Equal(["hero meets late", "late meets hero"], _calls.Order(StringComparer.Ordinal));
    }

    [Fact]
    public void Queries_see_what_is_there_now()
    {
        BoxShape near = Make("near", new(1, 0));
        Make("far", new(9, 0));
        List<Shape> found = [];
        // No step has been made, so the query can't rely on what a step has gathered. The near box
        // begins at 0.5, inside the radius of 0.6, and the mask with all its bits set leaves out
        // no layer.
        _game.Contacts.InCircle(Vector2.Zero, 0.6f, uint.MaxValue, found);
        Assert.Same(near, Assert.Single(found));
        Assert.Equal(new Vector2(0.5f, 0), _game.Contacts.ClosestPoint(near, Vector2.Zero));
    }

    [Fact]
    public void A_wall_blocks_the_sight_up_to_its_edge()
    {
        new SceneObject("wall") { LocalPosition = new(3, 0) }.Add<SightBlocker>();
        // A line of sight exactly on the edge at 0.5 is blocked; 0.1 further up it is free.
        Assert.True(_game.Contacts.IsSightBlocked(new(0, 0.5f), new(9, 0.5f)));
        Assert.False(_game.Contacts.IsSightBlocked(new(0, 0.6f), new(9, 0.6f)));
    }

    BoxShape Make(string name, Vector2 at) => Listen(new SceneObject(name) { LocalPosition = at }.Add<BoxShape>());

    T Listen<T>(T shape)
        where T : Shape
    {
        shape.ContactBegan += other => _calls.Add($"{shape.Name} meets {other.Name}");
        shape.ContactEnded += other => _calls.Add($"{shape.Name} leaves {other.Name}");
        return shape;
    }
}
