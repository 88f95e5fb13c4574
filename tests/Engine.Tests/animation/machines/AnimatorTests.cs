/*
 * Checks how an Animator goes from state to state of its machine, and when the words of a clip
 * reach the handlers given to On. The constructor builds a hero with the warrior's figure and
 * three states: Move leads to and fro between idle and walk, the trigger Attack leads to attack
 * from wherever it is, and attack goes back to idle at its end. Tests set parameters or call Play,
 * step the game and look at the state. The witness of the attack and some handlers write into the
 * same list, which thus shows their order.
 */
using Engine;
using Xunit;

public sealed class AnimatorTests : IDisposable
{
    readonly TestLog _log = new();
    readonly Game _game;
    readonly Animator _animator;
    readonly List<string> _calls = [];

    public AnimatorTests(BakedArt baked)
    {
        _game = new Game(log: _log);
        var hero = new SceneObject("hero");
        hero.Add(new Figure { picture = baked.Book["heroes/warrior"] });
        // The animator is not handed a figure; it gets the one that lies on the same object.
        _animator = hero.Add(
            new Animator
            {
                machine = new AnimatorMachine
                {
                    parameters =
                    [
                        new() { name = "Move" },
                        new() { name = "Attack", kind = AnimatorParameterKind.Trigger },
                    ],
                    states =
                    [
                        new()
                        {
                            // No state says which clip it plays: it is the one of the same name,
                            // so the figure must have clips with these names.
                            name = "idle",
                            transitions = [new() { to = "walk", when = [new() { parameter = "Move" }] }],
                        },
                        new()
                        {
                            name = "walk",
                            transitions = [new() { to = "idle", when = [new() { parameter = "Move", not = true }] }],
                        },
                        new()
                        {
                            name = "attack",
                            tag = "fight",
                            transitions = [new() { to = "idle", from = 1 }],
                            behaviours = [new Witness(_calls)],
                        },
                    ],
                    always = [new() { to = "attack", when = [new() { parameter = "Attack" }] }],
                },
            }
        );
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Parameters_lead_from_state_to_state_and_a_trigger_counts_once()
    {
        _animator.SetBool("Move", true);
        _game.Step();
        Assert.Equal("walk", _animator.State.name);
        _animator.On("hit", () => _calls.Add("hit"));
        _animator.SetTrigger("Attack");
        _game.Step();
        Assert.Equal("fight", _animator.State.tag);
        // Long enough for the attack to end. It goes to idle and, as Move is still true, on to
        // walk. The trigger was used up by the first way, or "entered" would come twice.
        _game.Step(Clock.StepsPerSecond);
        Assert.Equal(["entered", "hit", "left"], _calls);
        Assert.Equal("walk", _animator.State.name);
    }

    [Theory]
    [InlineData(1, "low")]
    [InlineData(2, "even")]
    [InlineData(3, "high")]
    public void A_number_opens_the_way_that_it_fits(int number, string state)
    {
        // Begins in its first state, "new", which none of the cases expects. The three conditions
        // exclude each other, so just one way is open for each number. There is no figure: a
        // machine changes its states without one.
        Animator gauge = new SceneObject("gauge").Add(
            new Animator
            {
                machine = new AnimatorMachine
                {
                    parameters = [new() { name = "Number", kind = AnimatorParameterKind.Int }],
                    states =
                    [
                        new() { name = "new" },
                        new() { name = "low" },
                        new() { name = "even" },
                        new() { name = "high" },
                    ],
                    always =
                    [
                        new() { to = "low", when = [new() { parameter = "Number", below = 2 }] },
                        new() { to = "even", when = [new() { parameter = "Number", equals = 2 }] },
                        new() { to = "high", when = [new() { parameter = "Number", above = 2 }] },
                    ],
                },
            }
        );
        gauge.SetInt("Number", number);
        _game.Step();
        Assert.Equal(state, gauge.State.name);
    }

    [Fact]
    public void It_plays_from_any_moment_and_stands_still_while_it_is_frozen()
    {
        // The moment is a share of the clip, so this is its middle.
        _animator.Play("attack", 0.5f);
        Assert.Equal(0.5f, _animator.Progress, 3);
        _animator.IsFrozen = true;
        _game.Step(10);
        Assert.Equal(0.5f, _animator.Progress, 3);
        _animator.IsFrozen = false;
        // The same ten steps must now move it, or standing still before would prove nothing.
        _game.Step(10);
        Assert.NotEqual(0.5f, _animator.Progress, 3);
    }

    [Fact]
    public void Another_clip_can_take_the_place_of_one()
    {
        // Maps the name of a clip to the one shown in its place; the state is still asked for as
        // "walk".
        _animator.Replaced = new Dictionary<string, string> { ["walk"] = "die" };
        _animator.Play("walk");
        Assert.Equal("die", _animator.figure?.Pose.Clip?.Name);
    }

    [Fact]
    public void What_it_does_not_know_is_refused_with_a_warning()
    {
        Assert.False(_animator.Play("fly"));
        Assert.Single(_log.Warnings);
        // An unknown parameter throws nothing either; it only adds the second warning.
        _animator.SetBool("Unknown", true);
        Assert.Equal(2, _log.Warnings.Count);
    }

    [Fact]
    public void A_new_life_leaves_no_state_of_the_one_before()
    {
        _animator.Play("attack");
        _animator.Object.IsOn = false;
        // Drops what the witness heard of the play and of the switching off. From here on it must
        // hear nothing, since the new life begins in idle.
        _calls.Clear();
        _animator.Object.IsOn = true;
        Assert.Equal(("idle", 0), (_animator.State.name, _calls.Count));
    }

    [Fact]
    public void Who_comes_during_a_step_waits_for_the_next_one_even_when_another_leaves()
    {
        // Is there only to leave in the middle of a step. The gap it leaves must not move the
        // newcomer among those that still have their turn in that step.
        Animator leaving = Another();
        Animator? newcomer = null;
        _animator.On("hit", () =>
        {
            leaving.Object.IsOn = false;
            newcomer = Another();
            newcomer.SetBool("Move", true);
        });
        _animator.Play("attack");
        // Ends with the step in which the hit made the newcomer, or after a second. Its Move is
        // already true, so "idle" shows that it has had no turn yet.
        for (int i = 0; i < Clock.StepsPerSecond && newcomer is null; i++)
            _game.Step();
        Assert.Equal("idle", newcomer?.State.name);
        _game.Step();
        Assert.Equal("walk", newcomer?.State.name);

        Animator Another()
        {
            var another = new SceneObject("another");
            another.Add(new Figure { picture = _animator.figure?.picture });
            // They share one machine yet stand in different states, so the state belongs to the
            // animator, not to the machine.
            return another.Add(new Animator { machine = _animator.machine });
        }
    }

    [Theory]
    [InlineData("attack")]
    [InlineData("walk")]
    public void Words_come_exactly_when_their_moment_is_due(string clip)
    {
        // Without Move the walk would go over to idle at once; with it, the attack would be
        // followed by a walk.
        _animator.SetBool("Move", clip == "walk");
        _animator.Play(clip);
        // Played here only to get hold of the clip; the rounds below start it anew.
        Clip played = _animator.figure.Pose.Clip;
        var expected = new List<string>();
        var told = new List<string>();
        // Starts the clip from an Update, in the midst of a step, and counts the moments of its
        // words from that step.
        var starter = new SceneObject("starter").Add(
            new Starter(() =>
            {
                long start = _game.Clock.Step;
                _animator.Play(clip);
                // The moment in steps is rounded up and is at least 1: at 120 steps a second a
                // word at 0.25 s is due 30 steps after the start, one at 0.254 s after 31, and one
                // at 0 s after the first.
                foreach (ClipEvent word in played.Events)
                {
                    // Moments are fractions, and one that lies on a step may come out a little behind it.
                    expected.Add($"{word.Raise} {Math.Max(1, Math.Ceiling(word.At * Clock.StepsPerSecond - 0.01))}");
                    // Each round gives handlers with a start of its own. Those of the round before
                    // must be gone, or their words would turn up too, with larger numbers.
                    _animator.On(word.Raise, () => told.Add($"{word.Raise} {_game.Clock.Step - start}"));
                }
            })
        );
        for (int round = 0; round < 5; round++)
        {
            expected.Clear();
            told.Clear();
            starter.IsDue = true;
            for (int i = 0; i <= played.Length * Clock.StepsPerSecond; i++)
                _game.Step();
            // Or a starter that never ran would leave two empty lists, which are equal.
            Assert.NotEmpty(told);
            // The walk is a loop and may have begun its next round by now, so only as many words
            // as expected are compared.
            Assert.Equal(expected, told.Take(expected.Count));
        }
    }

    sealed class Starter(Action start) : Component
    {
        public bool IsDue { get; set; }

        protected override void Update()
        {
            if (!IsDue)
                return;
            // Taken back before the call, so that one setting starts the clip once, even if the
            // call fails.
            IsDue = false;
            start();
        }
    }

    sealed class Witness(List<string> calls) : StateBehaviour
    {
        public override void Entered(Animator animator, AnimatorState state) => calls.Add("entered");

        public override void Left(Animator animator, AnimatorState state) => calls.Add("left");
    }
}
