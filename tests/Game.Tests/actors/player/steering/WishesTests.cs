using Engine;
using Xunit;

/// <summary>What ends what, as the table at the wishes says it.</summary>
public sealed class WishesTests
{
    const Wish All = Wish.Errand | Wish.Intent | Wish.StepOut | Wish.Charge | Wish.Gain | Wish.Press | Wish.Deed;

    public enum Cause
    {
        PressBegins,
        Tap,
        LongPress,

        /// <summary>Another window comes to the front, and all keys are lost.</summary>
        LostPress,
        ClickElsewhere,
        ClickOnHimself,
        Lesson,
        Halt,
        Interruption,
    }

    /// <summary>What the player has wanted until then.</summary>
    [Flags]
    public enum Wish
    {
        Errand = 1,

        /// <summary>A step that waits for the end of a blow.</summary>
        Intent = 2,

        /// <summary>The same, but it leads out of the red.</summary>
        StepOut = 4,
        Charge = 8,

        /// <summary>What steps and blows have gained.</summary>
        Gain = 16,

        /// <summary>A key that is held.</summary>
        Press = 32,

        /// <summary>What the hero does.</summary>
        Deed = 64,
    }

    [Theory]
    [InlineData(Cause.PressBegins, Wish.Errand)]
    [InlineData(Cause.Tap, Wish.Errand | Wish.Intent | Wish.Charge)]
    [InlineData(Cause.LongPress, Wish.Errand | Wish.Charge)]
    [InlineData(Cause.LostPress, Wish.Errand | Wish.Charge | Wish.Press)]
    [InlineData(Cause.ClickElsewhere, Wish.Errand | Wish.Intent | Wish.Charge)]
    [InlineData(Cause.ClickOnHimself, Wish.Errand | Wish.Intent | Wish.Charge)]
    [InlineData(Cause.Lesson, Wish.Intent | Wish.StepOut | Wish.Charge | Wish.Press)]
    [InlineData(Cause.Halt, All & ~Wish.Errand)]
    [InlineData(Cause.Interruption, All)]
    public void Each_cause_ends_these_wishes_and_no_others(Cause cause, Wish ended)
    {
        Wish found = 0;
        foreach (Wish wish in Enum.GetValues<Wish>())
        {
            using var trial = new Trial();
            trial.Want(wish);
            trial.Happen(cause);
            if (!trial.IsLeft(wish))
                found |= wish;
        }
        Assert.Equal(ended, found);
    }

    /// <summary>
    /// A lesson teaches to charge, and he does. Or another one holds him on his way, or lets him only step to the left.
    /// </summary>
    [Theory]
    [InlineData(Wish.Charge, Cause.ClickElsewhere)]
    [InlineData(Wish.Charge, Cause.ClickOnHimself)]
    [InlineData(Wish.Charge, Cause.Tap)]
    [InlineData(Wish.Errand, Cause.ClickElsewhere)]
    [InlineData(Wish.Errand, Cause.ClickOnHimself)]
    [InlineData(Wish.Errand, Cause.Tap)]
    [InlineData(Wish.Intent, Cause.Tap)]
    [InlineData(Wish.Intent, Cause.ClickElsewhere)]
    public void What_a_lesson_forbids_ends_nothing(Wish wish, Cause cause)
    {
        using var trial = new Trial();
        if (wish == Wish.Charge)
            trial.Steering.SetInputRestriction(null, PlayerController.ActionType.HoldAndRelease);
        if (wish == Wish.Intent)
            trial.Steering.SetInputRestriction(Direction.Left, null);
        trial.Want(wish);
        if (wish == Wish.Errand)
        {
            TutorialManager.Instance.IsTutorialActive = true;
            trial.Steering.SetInputRestriction(Direction.Common, null);
        }
        trial.Happen(cause);
        Assert.True(trial.IsLeft(wish));
    }

    /// <summary>He has charged by that press, and it was short enough for a click.</summary>
    [Fact]
    public void A_click_that_a_lesson_forbids_doesnt_charge_on_by_itself()
    {
        using var trial = new Trial();
        trial.Steering.SetInputRestriction(null, PlayerController.ActionType.HoldAndRelease);
        trial.ClickSlowly();
        Assert.False(trial.IsLeft(Wish.Charge));
    }

    sealed class Trial : MouseGround
    {
        readonly List<Vector2Int> _reached = [];

        public Trial() => Hero.MoveSystem.OnMoveEnd += (_, cell) => _reached.Add(cell.pos);

        public PlayerController Steering => Hero.thisController;

        /// <summary>Slow enough that he begins to charge.</summary>
        public void ClickSlowly()
        {
            Driver.Tap(PlaceOf(7, 4), 0.3f, InputEvent.Mouse);
            Driver.Step();
        }

        public void Want(Wish wish)
        {
            switch (wish)
            {
                case Wish.Errand:
                    Steering.Use(Driver[4, 0]);
                    break;
                case Wish.Intent or Wish.StepOut:
                    // He can only step out to the left, and no tap of the causes leads there.
                    if (wish == Wish.StepOut)
                        foreach ((int x, int y) in new[] { (4, 4), (4, 5), (5, 4), (4, 3) })
                            DangerArea.Show(Driver[x, y], 3);
                    Driver.LetPlayerSee();
                    Hero.BeginAction(CharacterState.Attacking, 0.6f);
                    Driver.Press(Key.A);
                    break;
                case Wish.Charge or Wish.Press:
                    Driver.KeyDown(Key.D);
                    Driver.Run(wish == Wish.Charge ? 0.3f : 0.1f);
                    break;
                case Wish.Gain:
                    Steering.AddChargeProgress(0.5f);
                    break;
                case Wish.Deed:
                    Hero.PerformAttackAction(Hero.normalAttack);
                    break;
            }
            Driver.Step();
        }

        public void Happen(Cause cause)
        {
            switch (cause)
            {
                case Cause.PressBegins:
                    Driver.KeyDown(Key.W);
                    break;
                case Cause.Tap:
                    Driver.Press(Key.W);
                    break;
                case Cause.LongPress:
                    Driver.Press(Key.W, 0.25f);
                    break;
                case Cause.LostPress:
                    Driver.KeyDown(Key.W);
                    Driver.Run(0.05f);
                    Driver.LiftAll();
                    break;
                case Cause.ClickElsewhere:
                    Click(7, 4, 0);
                    break;
                case Cause.ClickOnHimself:
                    Click(Cell.x, Cell.y, 0);
                    break;
                case Cause.Lesson:
                    Steering.SetInputRestriction(Direction.Common, null);
                    break;
                case Cause.Halt:
                    Steering.Halt();
                    break;
                case Cause.Interruption:
                    Steering.FlushInputsAndActions();
                    break;
            }
            Driver.Step();
        }

        /// <summary>Whether it goes on, or does so once its cause is over.</summary>
        public bool IsLeft(Wish wish)
        {
            if (wish == Wish.Charge)
                return Steering.isCharging;
            if (wish == Wish.Gain)
                return Steering.CurrentTotalChargeProgress > 0;
            if (wish == Wish.Deed)
                return Hero.CurrentState == CharacterState.Attacking;
            Steering.SetInputRestriction(null, null);
            Driver.Run(1);
            Driver.KeyUp(Key.W);
            Driver.Run(1);
            return wish switch
            {
                Wish.Errand => _reached.Contains(new(4, 0)),
                Wish.Press => Steering.isCharging,
                _ => _reached.Contains(new(3, 4)),
            };
        }
    }
}
