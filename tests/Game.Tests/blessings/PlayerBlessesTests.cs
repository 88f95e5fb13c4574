/*
 * Checks what blessings do for the hero once they lie on the board: how they raise attack and
 * maximum health, when they heal, and how long their effects live. The tests share one BoardGame,
 * lay blessings by slot number and then read the hero's stats, health or owned blessings. Slots
 * are counted row by row, so 0, 1 and 2 are the top row, while MoveBlessing takes column before
 * row. CountingBuff stands at the end and records how often an effect began, stepped and ended,
 * which the later tests compare.
 */
using Xunit;
using static BlessTag;

public sealed class PlayerBlessesTests : IDisposable
{
    readonly BoardGame _game = new();

    AttributeSystem Stats => _game.Hero.AttributeSystem;
    HealthSystem Health => _game.Hero.HealthSystem;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Stats_follow_the_grades_and_go_with_the_blessing()
    {
        // Measured before the first blessing lies, so later values can be compared with the bare
        // attack.
        float attack = Attack();
        float[] more = _game.ValuesOf("long-sword");
        BlessInstance sword = _game.Lay(0, "long-sword", Power);
        // At grade 0 the first value counts. The tolerance of 0.51 leaves room for an attack that
        // is rounded to a whole number.
        Assert.Equal(attack * (1 + more[0]), Attack(), 0.51f);
        // Slots 1 and 2 complete the top row, which lifts the sword to grade 1 and so to its
        // second value.
        _game.Lay(1, Power);
        _game.Lay(2, Power);
        Assert.Equal(1, sword.GetGradeForTag(Power));
        Assert.Equal(attack * (1 + more[1]), Attack(), 0.51f);
        _game.Board.RemoveBlessingFromBoard(0, 0);
        Assert.Equal(attack, Attack());
        Assert.DoesNotContain(_game.Save.Runtime.blessings, record => record.instanceId == sword.InstanceID);

        float Attack() => Stats.GetCalculateStat(StatType.Attack);
    }

    [Fact]
    public void A_new_blessing_heals_and_moving_it_does_not()
    {
        const int Before = 100;
        // Health is counted in whole points, so the values are cut to integers before they are
        // compared.
        int[] meat = [.. _game.ValuesOf("thick-meat").Select(static value => (int)value)];
        // Starting at a fixed 100 makes the healed amount readable from the current health alone.
        Health.SetCurrentHealth(Before, 0);
        _game.Lay(0, "thick-meat", Power);
        Assert.Equal(Before + meat[0], Health.CurrentHp);
        _game.Lay(1, Power);
        _game.Lay(2, Power);
        // With a line the blessing gives more than ever before, so it heals once more.
        Assert.Equal(Before + meat[1], Health.CurrentHp);
        // Moving from slot 0 to slot 3 breaks the row and moving back completes it again. Three
        // rounds would show up as extra healing if a regained grade healed anew.
        for (int i = 0; i < 3; i++)
        {
            _game.Board.MoveBlessing(0, 0, 0, 1);
            _game.Board.MoveBlessing(0, 1, 0, 0);
        }
        Assert.Equal(Before + meat[1], Health.CurrentHp);
    }

    [Fact]
    public void Health_that_a_smaller_maximum_cuts_off_comes_back_unless_the_blessing_itself_has_gone()
    {
        int[] meat = [.. _game.ValuesOf("thick-meat").Select(static value => (int)value)];
        _game.Lay(0, "thick-meat", Power);
        _game.Lay(1, Power);
        _game.Lay(2, Power);
        Health.RestoreFullHealth();
        int full = Health.CurrentHp;
        // Without the row the maximum falls by the difference between the second and the first
        // value, and full health is cut by as much. The way back in the next move returns exactly
        // that.
        _game.Board.MoveBlessing(0, 0, 0, 1);
        Assert.Equal(full - (meat[1] - meat[0]), Health.CurrentHp);
        _game.Board.MoveBlessing(0, 1, 0, 0);
        Assert.Equal(full, Health.CurrentHp);
        _game.Board.RemoveBlessingFromBoard(0, 0);
        // The blessing takes its whole grade 1 value along, and BingoClampedHp at 0 shows that
        // nothing is kept to be given back later.
        Assert.Equal((full - meat[1], 0), (Health.CurrentHp, Health.BingoClampedHp));
    }

    [Fact]
    public void What_is_cut_off_while_a_blessing_goes_does_not_come_back()
    {
        _game.Lay(0, "thick-meat", Power);
        _game.Lay(1, Power);
        BlessInstance fleeting = _game.Lay(2, Power);
        Health.RestoreFullHealth();
        int full = Health.CurrentHp;
        // The handler removes the blessing while the board is still handing out new grades, so the
        // owned blessings change in the middle of that work.
        fleeting.OnGradeUpgraded += () => _game.Owned.RemoveConsumedBlessing(fleeting);
        // Slot 1 moves to slot 4, which breaks the top row and completes no other line. The event
        // is thus raised for a falling grade too, and it removes the third blessing.
        _game.Board.MoveBlessing(1, 0, 1, 1);
        float[] meat = _game.ValuesOf("thick-meat");
        Assert.Equal(
            (2, full - (int)(meat[1] - meat[0]), 0),
            (_game.Owned.MyArtifacts.Count, Health.CurrentHp, Health.BingoClampedHp)
        );
    }

    [Fact]
    public void An_effect_is_kept_while_its_grades_change()
    {
        var buff = new CountingBuff();
        BlessInstance blessing = _game.Lay(0, new BlessInstance(BoardGame.Record(buff, Power), 1));
        int told = 0;
        blessing.OnGradeUpgraded += () => told++;
        // Slots 1 and 2 complete the top row, 3 and 6 the left column, and 8 the diagonal. Slot 4
        // completes only the other diagonal, 2 4 6, which does not pass through slot 0 and so
        // tells this blessing nothing.
        foreach (int slot in (int[])[1, 2, 3, 6, 4, 8])
            _game.Lay(slot, Power);
        // Three lines, each told once.
        Assert.Equal((1, 0, 3, 3), (buff.Begun, buff.Ended, told, blessing.GetGradeForTag(Power)));
        // Reapplying buffs whose grades are the same must neither raise the event again nor begin
        // a second effect.
        _game.Owned.ReapplyAllBuffs();
        Assert.Equal(3, told);
        _game.Driver.Step();
        Assert.Equal(1, buff.Steps);
        // With clearDictionary false the effects end but the seven blessings stay owned, so
        // reapplying begins the effect a second time.
        _game.Owned.ClearAllArtifacts(clearDictionary: false);
        _game.Owned.ReapplyAllBuffs();
        Assert.Equal((2, 1, 7), (buff.Begun, buff.Ended, _game.Owned.MyArtifacts.Count));
    }

    [Fact]
    public void A_blessing_can_use_itself_up_as_soon_as_it_comes()
    {
        var atOnce = new CountingBuff { UsesItselfUp = true };
        _game.Lay(0, new BlessInstance(BoardGame.Record(atOnce, Power), 1));
        // The effect is returned only after its blessing has been removed, and it must still be
        // cleaned up once.
        Assert.Equal((1, 1, 0), (atOnce.Begun, atOnce.Ended, _game.Owned.MyArtifacts.Count));
        Assert.Null(_game.Board.GetCurrentBoardState()[0, 0]);
    }

    [Fact]
    public void A_blessing_that_goes_in_the_middle_of_a_step_takes_no_turn_from_the_next_one()
    {
        CountingBuff first = new(),
            next = new();
        _game.Lay(1, new BlessInstance(BoardGame.Record(first, Power), 1));
        _game.Lay(2, new BlessInstance(BoardGame.Record(next, Power), 1));
        // Set only after laying, so the blessing survives its arrival and removes itself during
        // the step instead.
        first.UsesItselfUp = true;
        _game.Driver.Step();
        // If the removal shifted the list being walked, the second blessing would miss its turn
        // and have 0 steps.
        Assert.Equal((1, 1, 1), (first.Steps, first.Ended, next.Steps));
    }

    [Fact]
    public void While_the_game_stands_still_no_time_passes_for_blessings()
    {
        var buff = new CountingBuff();
        _game.Lay(1, new BlessInstance(BoardGame.Record(buff, Power), 1));
        _game.Driver.Step();
        Assert.True(buff.LastSeconds > 0);
        GameManager.Instance.onGameStop = true;
        _game.Driver.Step();
        // The effect is still updated while the game stands still, but with a time of 0.
        Assert.Equal((2, 0), (buff.Steps, buff.LastSeconds));
    }

    /// <summary>
    /// Counts the life of its effect in the buff itself, so the numbers outlast an effect that has
    /// ended and add up over several beginnings.
    /// </summary>
    sealed class CountingBuff : BlessBuff
    {
        /// <summary>
        /// Read both on entering and on each update, so the moment it is set decides where the
        /// blessing removes itself.
        /// </summary>
        public bool UsesItselfUp { get; set; }
        public int Begun { get; private set; }
        public int Ended { get; private set; }
        public int Steps { get; private set; }
        public float LastSeconds { get; private set; }

        public override IActiveBuffEffect? EnterEffect(Player player, BlessInstance instance)
        {
            Begun++;
            if (UsesItselfUp)
                player.currentPlayerBlesses.RemoveConsumedBlessing(instance);
            return new Effect(this, player, instance);
        }

        sealed class Effect(CountingBuff buff, Player player, BlessInstance instance) : IUpdatableBuff
        {
            public void CleanUp() => buff.Ended++;

            public void Update(float deltaTime)
            {
                (buff.Steps, buff.LastSeconds) = (buff.Steps + 1, deltaTime);
                // The step is counted before the removal, so a blessing that goes in its first
                // step still shows one.
                if (buff.UsesItselfUp)
                    player.currentPlayerBlesses.RemoveConsumedBlessing(instance);
            }
        }
    }
}
