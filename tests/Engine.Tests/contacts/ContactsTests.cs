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
        Assert.Equal(["ghoul meets sword", "sword meets ghoul"], _calls.Order());
        Assert.Same(ghoul, Assert.Single(sword.Touching));
        _calls.Clear();
        ghoul.Object.LocalPosition = new(5, 0);
        _game.Step(3);
        Assert.Equal(2, _calls.Count(call => call.Contains("leaves")));
    }

    [Fact]
    public void Switched_on_over_a_standing_target_it_reports_in_the_next_step_and_those_gone_hear_nothing()
    {
        BoxShape area = Make("area", new(0, 0)),
            ghoul = Make("ghoul", new(0, 0));
        area.Object.IsOn = false;
        _game.Step(2);
        area.Object.IsOn = true;
        area.ContactBegan += _ => area.Object.IsOn = false;
        _game.Step();
        Assert.Contains("area meets ghoul", _calls);
        _calls.Clear();
        _game.Step(3);
        Assert.DoesNotContain(_calls, call => call.StartsWith("area", StringComparison.Ordinal));
        Assert.Empty(ghoul.Touching);
    }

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
    public void Layers_that_do_not_meet_and_a_pause_are_silent()
    {
        _game.Contacts.KeepApart("Foe", "Foe");
        // Whoever is gone before the step is met by nobody.
        Make("gone", Vector2.Zero).Object.Destroy();
        foreach (string name in (string[])["foe", "other foe"])
        {
            var thing = new SceneObject(name) { IsOn = false };
            Listen(thing.Add(new CircleShape { layer = "Foe" }));
            thing.IsOn = true;
        }
        _game.Step();
        Assert.Empty(_calls);
        _game.Clock.Pause(this);
        Make("late", Vector2.Zero);
        _game.Step(2);
        Assert.Empty(_calls);
    }

    [Fact]
    public void Queries_and_sight_see_what_is_there_now()
    {
        BoxShape near = Make("near", new(1, 0));
        Make("far", new(9, 0));
        List<Shape> found = [];
        _game.Contacts.InCircle(Vector2.Zero, 0.6f, uint.MaxValue, found);
        Assert.Same(near, Assert.Single(found));
        Assert.Equal(new Vector2(0.5f, 0), _game.Contacts.ClosestPoint(near, Vector2.Zero));

        new SceneObject("wall") { LocalPosition = new(3, 0) }.Add<SightBlocker>();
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
