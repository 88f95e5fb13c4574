/*
 * Forty dummies share one floor of 9 by 13 cells and draw their deeds from one seeded source of
 * chance, while the ownership and reservation of cells are checked after each step of the game. In
 * a step the living and the dead first act, then the game moves on by one step, then the floor is
 * looked at cell by cell and the crowd body by body. Positions are folded into a number, which has
 * to come out the same when the game is played twice from one seed. A second test measures what a
 * crowd that does nothing allocates.
 */
using System.Globalization;
using Engine;
using Xunit;

/// <summary>
/// A full room in which everybody does everything at random, and the cells are looked at in every step.
/// CROWD_SECONDS=3600 in the environment plays for an hour, which takes a minute.
/// </summary>
public sealed class FullRoomTests
{
    /// <summary>
    /// There are 117 cells. As a body may be named by two cells at most while it moves, 40 bodies
    /// leave at least 37 cells without an owner.
    /// </summary>
    const int Width = 9,
        Height = 13,
        Bodies = 40;

    [Fact]
    public void A_crowd_never_loses_a_cell_and_the_same_seed_gives_the_same_time()
    {
        // The invariant culture reads "0.5" the same on a machine that writes decimals with a
        // comma. Text that is no number throws here and fails the test.
        float seconds = float.Parse(
            Environment.GetEnvironmentVariable("CROWD_SECONDS") ?? "20",
            CultureInfo.InvariantCulture
        );
        // Both plays build their own ground and their own chance, so nothing carries over from the
        // first to the second except static state.
        Assert.Equal(Play(7, seconds), Play(7, seconds));
    }

    [Fact]
    public void A_calm_crowd_allocates_nothing()
    {
        using var ground = GameDriver.Start("ground").LayFloor(Width, Height);
        // Remainder and quotient fill the floor row by row, so no two dummies get the same cell:
        // the last one, 39, stands on (3, 4).
        for (int i = 0; i < Bodies; i++)
            ground.Put(new Dummy(), i % Width, i / Width);
        // What is allocated in these first two seconds isn't counted, only what the next two add.
        ground.Run(2);
        Assert.Equal(0, Garbage.Of(() => ground.Run(2)));
    }

    static int Play(int seed, float seconds)
    {
        using var ground = GameDriver.Start("ground").LayFloor(Width, Height);
        var chance = new SeededChance(seed);
        var crowd = new Member[Bodies];
        // The constructor already draws a starting cell from the shared chance, so the order of
        // creation is part of what the seed decides.
        for (int i = 0; i < Bodies; i++)
            crowd[i] = new Member(ground, chance);
        int trace = 0;
        for (int step = 0; step < seconds * Clock.StepsPerSecond; step++)
        {
            // Everybody acts before the game steps, so the deeds of one step meet each other, and
            // the checks see only what is left after the step.
            foreach (Member one in crowd)
                one.Act();
            ground.Game.Step();
            Look(ground, step);
            foreach (Member one in crowd)
            {
                one.Look(step);
                // Multiplying by 31 makes the order of the members and of the steps count. A long
                // play overflows the int, which in C#'s default unchecked context just wraps
                // around and stays repeatable.
                trace = trace * 31 + one.Trace;
            }
        }
        return trace;
    }

    /// <summary>Fails if a cell keeps somebody who isn't there.</summary>
    static void Look(GameDriver ground, int step)
    {
        for (int x = 0; x < Width; x++)
        for (int y = 0; y < Height; y++)
        {
            Grid cell = ground[x, y];
            // A cell may name its owner in two cases: the owner stands on it, or is still moving
            // away from it. During a step from (1, 1) to (2, 1) both cells may name the walker;
            // once it has stopped, only (2, 1) may.
            if (
                cell.GridEntity is Character owner
                && (owner.IsDie || cell != owner.ThisGrid && !(cell == owner.PrevGrid && owner.MoveSystem.IsMoving))
            )
                Assert.Fail($"Step {step}: {cell} keeps one that is on {owner.ThisGrid?.ToString() ?? "no cell"}.");
            // A reservation is held to a stricter rule than ownership: it may only lie on the cell
            // that its holder already counts as its own, and only while the holder is moving.
            if (
                cell.ReservedBy is Character holder
                && (holder.IsDie || cell != holder.ThisGrid || !holder.MoveSystem.IsMoving)
            )
                Assert.Fail(
                    $"Step {step}: {cell} is still reserved by one on {holder.ThisGrid?.ToString() ?? "no cell"}."
                );
        }
    }

    sealed class Member
    {
        readonly GameDriver _ground;
        readonly SeededChance _chance;
        readonly Dummy _body;
        readonly ConditionData _stun = new()
        {
            behaviorType = EffectBehaviorType.ActiveAbility,
            statusTypeToApply = StatusType.Stun,
            duration = 0.5f,
        };
        readonly AttackData _slash = new() { damageRate = 1, skipInitialCooldown = true };

        /// <summary>When half of the step is over, by the clock of the game.</summary>
        double _half;

        /// <summary>
        /// The handler is attached before the body appears. With a step of 0.4 seconds that begins
        /// at 10.0, half is over at 10.2.
        /// </summary>
        public Member(GameDriver ground, SeededChance chance)
        {
            (_ground, _chance) = (ground, chance);
            _body = ground.Make(new Dummy(), new AttackSystem { initActionBasedAttacks = [_slash] });
            _body.MoveSystem.OnMoveStart += (_, _) => _half = ground.Game.Clock.Time + _body.data.stepSeconds / 2;
            Appear();
        }

        /// <summary>
        /// The position counts in thousandths, so a difference on the way between two cells shows
        /// as well. A body at (2, 1) gives 2000 * 7 + 1000 = 15000, a dead one -1.
        /// </summary>
        public int Trace =>
            _body.IsDie ? -1 : (int)(_body.Object.Position.X * 1000) * 7 + (int)(_body.Object.Position.Y * 1000);

        public void Act()
        {
            // The dead draw one number and do nothing else, coming back in one of 60 steps on
            // average. The deeds below need a cell to start from, which a dead body lacks.
            if (_body.IsDie)
            {
                if (_chance.Next(0, 60) == 0)
                    Return();
                return;
            }
            // The cases use up 0 to 179 of 1500 numbers, so a living body does nothing in 88 of
            // 100 steps and actions have time to run before the next one cuts in.
            switch (_chance.Next(0, 1500))
            {
                case < 100:
                    Step();
                    break;
                case < 110:
                    _body.PerformDashAction((Direction)_chance.Next(0, 5), 3, 4);
                    break;
                case < 120:
                    _body.MoveSystem.PushMoveTo(Beside());
                    break;
                case < 125:
                    _body.PerformTeleportAction(Anywhere());
                    break;
                case < 127:
                    _body.TeleportToGrid(Anywhere());
                    break;
                case < 130:
                    _body.PerformJumpAction(Anywhere(), 0.5f, 1);
                    break;
                case < 132:
                    _body.MoveSystem.SlipTo(Beside(), 0.3f);
                    // A slip has no half time to be checked against. This value is never exceeded
                    // by the clock, so the check for lateness rests until the next OnMoveStart
                    // sets a real time.
                    _half = double.MaxValue;
                    break;
                case < 145:
                    _body.CancelCurrentAction();
                    break;
                case < 147:
                    _body.ConditionHandler.AddEffect(_stun, _body, this, 0);
                    break;
                case < 150:
                    _body.MoveSystem.IsSticky = true;
                    break;
                case < 152:
                    _body.HealthSystem.ForceKill();
                    break;
                case 152:
                    Return();
                    break;
                case 153:
                    // Off and on again within one step of the game, without a new life: the body
                    // has to keep or regain a valid cell by itself.
                    _body.Object.IsOn = false;
                    _body.Object.IsOn = true;
                    break;
                case < 160:
                    _body.PerformAttackWithBackstepAction(
                        _slash,
                        (Direction)_chance.Next(0, 5),
                        3,
                        0.3f,
                        0.05f,
                        _chance.Next(0, 2) == 0
                    );
                    break;
                case < 180:
                    _body.OnAttackTiming();
                    break;
            }
        }

        /// <summary>
        /// Fails unless the body owns its cell, and the one that it leaves until half of its step and no longer.
        /// </summary>
        public void Look(int step)
        {
            if (_body.IsDie)
                return;
            if (_body.ThisGrid?.GridEntity != _body)
                Assert.Fail($"Step {step}: {_body.ThisGrid} isn't held by the one that stands there.");
            // Two steps of the clock are allowed beyond half time. Outside of the state Moving
            // nothing counts as late, since a cancelled step may hold its old cell until something
            // settles it.
            bool isLate =
                _body.CurrentState == CharacterState.Moving && _ground.Game.Clock.Time > _half + 2 * Clock.StepSeconds;
            if (_body.IsLeavingGrid && isLate)
                Assert.Fail($"Step {step}: {_body.PrevGrid} is held beyond half of the step.");
            // A body at rest must be seen exactly on its cell, without tolerance. During
            // TeleportStart it isn't moving either, but its picture and its cell may differ.
            if (
                !_body.MoveSystem.IsMoving
                && _body.CurrentState != CharacterState.TeleportStart
                && _body.Object.Position != new System.Numerics.Vector2(_body.ThisGrid.x, _body.ThisGrid.y)
            )
                Assert.Fail($"Step {step}: one on {_body.ThisGrid} is seen at {_body.Object.Position}.");
        }

        /// <summary>
        /// The cell is reserved before the move is asked for. If the move is refused, nobody else
        /// gives the reservation back, and the check of the floor would fail on it.
        /// </summary>
        void Step()
        {
            Grid to = Beside();
            if (!_body.IsActionEnable() || !to.Reserve(_body))
                return;
            if (!_body.PerformMoveAction(to))
                to.ReleaseReservation(_body);
        }

        /// <summary>
        /// Serves the dead and, in one rare case of Act, the living too. The body is off when its
        /// next life begins, and Appear switches it on again.
        /// </summary>
        void Return()
        {
            _body.Object.IsOn = false;
            _body.Object.BeginNextLife();
            Appear();
        }

        /// <summary>
        /// The body has to be on before Initialize is called. Cells are drawn until one is
        /// accepted, so the loop relies on the floor having room.
        /// </summary>
        void Appear()
        {
            _body.Object.IsOn = true;
            Grid at = Anywhere();
            while (!_body.Initialize(at))
                at = Anywhere();
        }

        Grid Anywhere() => _ground[_chance.Next(0, Width), _chance.Next(0, Height)];

        /// <summary>
        /// At the edge the way out is clamped: from (0, 5) to the left gives (0, 5) again, so the
        /// result may be the body's own cell.
        /// </summary>
        Grid Beside()
        {
            Grid from = _body.ThisGrid;
            Vector2Int way = _chance.Next(0, 4) switch
            {
                0 => new(1, 0),
                1 => new(-1, 0),
                2 => new(0, 1),
                _ => new(0, -1),
            };
            return _ground[Math.Clamp(from.x + way.x, 0, Width - 1), Math.Clamp(from.y + way.y, 0, Height - 1)];
        }
    }
}
