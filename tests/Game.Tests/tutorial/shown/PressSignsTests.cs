/*
 * Checks when a hero's signs and messages teach the player to tap, hold, dodge or wait, and when
 * they stay silent. Each test lays a small floor, puts a hero and where needed a foe on it, holds
 * a key, finger or mouse for a chosen time, and compares the PressSigns, the RefugeMarks or the
 * message read by WordsIn. The length of the press and the distance of the foe often decide what
 * is expected. Messages are compared word for word, so those tests start the game in English.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PressSignsTests
{
    [Fact]
    public void Whoever_skipped_the_lessons_sees_how_to_press_until_he_has_done_it()
    {
        using var driver = GameDriver.Start("ground").LayFloor(5, 8);
        // Without this no press counts as untaught, and the sign for tapping would not be shown.
        Game.Own<UntaughtPresses>().Expect();
        driver.Put<Enemy>("sparring-foe", 4, 5);
        PressSigns signs = driver.Put<Player>("warrior", 2, 0).Object.GetInChildren<PressSigns>();
        driver.Run(0.1f);
        Assert.Equal((true, true), Seen());
        driver.Press(Key.W);
        driver.Run(0.6f);
        Assert.Equal((false, true), Seen());
        // Let go too early, it was no skill.
        driver.Press(Key.W, 0.3f);
        driver.Run(0.6f);
        Assert.Equal((false, true), Seen());
        // Who stands beside him isn't covered.
        driver.Put<Enemy>("sparring-foe", 3, 1);
        driver.Run(0.1f);
        Assert.Equal((false, false), Seen());
        // The sign for holding is hidden by the neighbour anyway, so it can't tell whether this
        // press counted as a skill. The check of UntaughtPresses below does.
        driver.Press(Key.W, 1.2f);
        driver.Run(0.6f);
        Assert.Equal((false, false), Seen());
        // A new instance has to know it as well, so what was learnt isn't kept in the fields of
        // the old one.
        Assert.True(new UntaughtPresses().IsNone);

        (bool Tap, bool Hold) Seen() => (signs.tap.Object.IsActive, signs.hold.Object.IsActive);
    }

    /// <summary>What the lessons have taught was the skill of another one.</summary>
    [Theory]
    [InlineData("mage")]
    [InlineData("warrior")]
    public void Each_new_hero_shows_that_he_has_a_skill_until_it_was_used(string name)
    {
        using var driver = GameDriver.Start("ground").LayFloor(5, 8);
        PressSigns signs = driver.Put<Player>(name, 2, 0).Object.GetInChildren<PressSigns>();
        driver.Run(0.1f);
        // Tapping was not marked as untaught here, so just the skill is still to be shown.
        Assert.Equal((false, true), (signs.tap.Object.IsActive, signs.hold.Object.IsActive));
        // The picture fills with his own charge, or it would tell him a wrong moment.
        Bar charge = signs.hold.charge!; // Its file names it.
        PlayerController keys = GameManager.Instance.ActivePlayer!.thisController; // He was put there above.
        driver.KeyDown(Key.W);
        driver.StepUntil(() => keys.CurrentTotalChargeProgress >= 0.5f, maxSeconds: 1);
        float half = charge.size.X;
        driver.StepUntil(keys.IsChargeSkillReadyToRelease, maxSeconds: 1);
        // One more step lets the bar take up the finished charge before it is measured.
        driver.Step();
        Assert.Equal(charge.size.X / 2, half, 0.01f);
        driver.KeyUp(Key.W);
        driver.Run(1);
        Assert.False(signs.hold.Object.IsActive);
    }

    /// <summary>
    /// Without electricity the hero E100 does nothing while a key is held. Players believed that the game was stuck.
    /// </summary>
    [Fact]
    public void Whoever_holds_and_gets_nowhere_is_told_again()
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 8);
        Player hero = driver.Put<Player>("e100", 2, 0);
        PressSigns signs = hero.Object.GetInChildren<PressSigns>();
        // Two holds in vain are let pass, and the third brings the sign and the words.
        foreach (bool isTold in new[] { false, false, true })
        {
            driver.Press(Key.W, 1.2f);
            driver.Run(0.6f);
            Assert.Equal(
                (isTold, false, isTold),
                (signs.tap.Object.IsActive, signs.hold.Object.IsActive, WordsIn(driver).Length > 0)
            );
        }
        driver.Press(Key.W);
        driver.Run(0.6f);
        // A step that worked sets the count of vain holds back to 0.
        Assert.Equal((false, 0), (signs.tap.Object.IsActive, hero.HeldInVain));
        // A step between them, and nobody is taught.
        for (int i = 0; i < 4; i++)
        {
            driver.Press(Key.W, 1.2f);
            driver.Run(0.6f);
            // A and D take turns, so he steps between two columns and stays on the floor. Four
            // vain holds come together, but never three in a row.
            driver.Press(i % 2 == 0 ? Key.A : Key.D);
            driver.Run(0.6f);
            Assert.False(signs.tap.Object.IsActive);
        }
    }

    /// <summary>As on a long bridge: the mage only charges there, the archer only shoots, and neither walks.</summary>
    [Theory]
    [InlineData("mage", 12, false, 0, true)]
    [InlineData("archer", 12, false, 0, true)]
    [InlineData("archer", 12, true, 0, true)]
    [InlineData("archer", 4, false, 0, false)]
    [InlineData("mage", 12, false, 5, true)]
    [InlineData("mage", 12, true, 5, false)]
    [InlineData("mage", 12, true, 31, true)]
    public void Whoever_holds_a_key_where_nobody_is_near_is_told_how_to_walk(
        string name,
        int foe,
        bool knowsTheWords,
        float secondsSinceStep,
        bool isTold
    )
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 14);
        // A count of 3 makes the words known. The sign can still come then, but without them.
        if (knowsTheWords)
            SaveLoadDataManager.Instance.Local.shownIntroductions["settings.keys.step"] = 3;
        driver.Put<Enemy>("sparring-foe", 2, foe);
        Player hero = driver.Put<Player>(name, 2, 0);
        PressSigns signs = hero.Object.GetInChildren<PressSigns>();
        // With 0 he hasn't stepped at all. Otherwise the time since his step counts: the mage who
        // knows the words is left alone after 5 seconds and reminded after 31.
        if (secondsSinceStep > 0)
        {
            driver.Press(Key.D);
            driver.Run(secondsSinceStep);
        }
        driver.KeyDown(Key.W);
        driver.Run(2);
        Assert.Equal(
            (isTold, isTold && !knowsTheWords ? "Tap: step · Hold: skill" : ""),
            (signs.tap.Object.IsActive, WordsIn(driver))
        );
    }

    /// <summary>He has learnt to charge by the mouse, and takes a key to walk to the gate.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_shoots_into_an_empty_room_is_told_how_to_walk(bool isEmpty)
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 14);
        RoomController room = driver.EnterRoom();
        // A foe that counts for clearing the room keeps the words away, though he stands 12 cells
        // off.
        if (!isEmpty)
            room.RegisterSpawnedEnemy(driver.Put<Enemy>("sparring-foe", 2, 12), countTowardsClear: true);
        driver.Put<Player>("mage", 2, 0);
        driver.Press(Key.W, 1);
        driver.Run(0.2f);
        Assert.Equal(isEmpty ? "Tap: step · Hold: skill" : "", WordsIn(driver));
    }

    /// <summary>Where nobody could be hit, he has hardly meant his skill.</summary>
    [Theory]
    [InlineData(Hand.Keys, 12, "Tap: step · Hold: skill")]
    [InlineData(Hand.Keys, 3, "Longer! Until the ring is gold")]
    [InlineData(Hand.Finger, 12, "Tap: step · Hold: skill")]
    [InlineData(Hand.Finger, 3, "Longer! Until the ring is gold")]
    [InlineData(Hand.Mouse, 3, "Longer! Until the ring is gold")]
    public void The_first_times_that_somebody_lets_go_too_early_he_is_told_why(Hand hand, int foe, string words)
    {
        // The first three releases are explained and the seventh no longer is. What the fourth to
        // sixth bring is left open.
        const int Times = 3,
            AllHeard = 6;
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 14);
        driver.Open<FixedCanvasManager>();
        driver.Put<Enemy>("sparring-foe", 2, foe);
        Player hero = driver.Put<Player>("mage", 2, 0);
        driver.Run(0.2f);
        Vector2 floor = driver.Find<Camera>().ToCanvas(new(2, 2));
        if (hand == Hand.Finger)
            driver.Tap(floor);
        for (int time = 0; time <= AllHeard; time++)
        {
            if (hand == Hand.Keys)
                driver.Press(Key.W, 0.6f);
            else if (hand == Hand.Mouse)
                driver.Tap(floor, 0.6f, InputEvent.Mouse);
            else
                driver.Tap(driver.PlaceOf(driver.Find<VirtualController>().upButton), 0.6f);
            driver.Run(0.1f);
            // 0.6 seconds are too long for a step and too short for the skill, so he still stands
            // where he began.
            Assert.Equal(new Vector2Int(2, 0), hero.ThisGrid.pos);
            if (time is < Times or AllHeard)
                Assert.Equal(time < Times ? words : "", WordsIn(driver));
            // Gives the message time to go, so that the next round doesn't read an old one.
            driver.Run(4);
        }
    }

    /// <summary>
    /// Who strikes first means to. The words come back a few times, but not at once, and never over his end.
    /// </summary>
    [Theory]
    [InlineData(Hand.Keys, "To dodge: press another direction")]
    [InlineData(Hand.Mouse, "To dodge: click outside the red")]
    public void Whoever_is_hit_since_he_charges_on_in_the_red_is_told_how_to_get_away(Hand hand, string words)
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 14);
        driver.Open<FixedCanvasManager>();
        driver.Put<Enemy>("sparring-foe", 2, 3);
        Player hero = driver.Put<Player>("warrior", 2, 0);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        driver.Run(0.2f);
        // Each pause comes after its own row. So the second hit falls about 5 seconds after the
        // first words and stays silent, while the next two come more than 16 seconds after the
        // last words and are told. The sixth row waited as long, but the words have come three
        // times by then.
        foreach (
            (bool isHit, float pause, bool isTold) in new[]
            {
                (false, 4f, false),
                (true, 4, true),
                (true, 14, false),
                (true, 16, true),
                (true, 16, true),
                (true, 0, false),
            }
        )
        {
            if (hand == Hand.Keys)
                driver.KeyDown(Key.W);
            else
                driver.Touch(InputEvent.Mouse, driver.Find<Camera>().ToCanvas(new(2, 2)));
            driver.Run(0.5f);
            DangerArea.Show(driver[2, 0], 0.6f);
            driver.Run(0.1f);
            Assert.Equal("", WordsIn(driver));
            // The hit is dealt by hand, 0.1 seconds into the red, so it doesn't depend on when the
            // area itself would strike.
            if (isHit)
                hero.HealthSystem.TakeDamage(Fighters.Hit(1));
            driver.Run(0.1f);
            Assert.Equal(isTold ? words : "", WordsIn(driver));
            driver.LiftAll();
            driver.Run(pause);
        }
    }

    /// <summary>Below a hero who aims upwards they lay over the next blow.</summary>
    [Theory]
    [InlineData(false, 3.95f)]
    [InlineData(true, 7.35f)]
    public void What_he_is_told_hides_no_red(bool isRed, float height)
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 14);
        driver.EnterRoom();
        driver.Put<Enemy>("sparring-foe", 2, 9);
        driver.Put<Player>("mage", 2, 5);
        // The hero stands at height 5. The words hang below him at 3.95, where they would cover
        // red on row 4, so then they move above him to 7.35.
        if (isRed)
            DangerArea.Show(driver[2, 4], 5);
        driver.Press(Key.W, 0.6f);
        driver.Run(1);
        Assert.Equal("Longer! Until the ring is gold", WordsIn(driver));
        Assert.Equal(height, driver.Find<InGameMessageView>().Object.Position.Y, 0.01f);
    }

    [Fact]
    public void Whoever_charges_in_the_red_sees_where_he_is_safe_the_first_times()
    {
        using var driver = GameDriver.Start("ground").LayFloor(3, 3);
        Player hero = driver.Put<Player>("warrior", 0, 1);
        RefugeMarks marks = hero.Object.GetInChildren<RefugeMarks>();
        // Six times the marks are lit, and at the seventh they stay dark.
        for (int time = 0; time < 7; time++)
        {
            driver.KeyDown(Key.W);
            driver.Run(0.3f);
            // Red lies on his cell and the one above. He stands in the left column, so the free
            // neighbours are (0, 0) below and (1, 1) to the right.
            DangerArea.Show(driver[0, 1], 0.6f);
            DangerArea.Show(driver[0, 2], 0.6f);
            driver.Run(0.1f);
            // Only on free cells: left of him there is none.
            Assert.Equal(time < 6 ? [new(0, 0), new(1, 1)] : [], Lit());
            driver.LiftAll();
            driver.Run(1.5f);
            Assert.Empty(Lit());
        }

        Vector2[] Lit() =>
            [.. marks.Object.Children.Where(static mark => mark.IsOn).Select(static mark => mark.Position)];
    }

    /// <summary>He may press while the last blow still goes on.</summary>
    [Theory]
    [InlineData(Key.W, 0.25f, false, "Tap: strike · Hold: skill")]
    [InlineData(Key.W, 0.4f, false, "Tap: strike · Hold: skill")]
    [InlineData(Key.W, 0.25f, true, "Tap: strike · Hold: skill")]
    [InlineData(Key.A, 0.4f, false, "Tap: step · Hold: skill")]
    [InlineData(Key.W, 0.6f, false, "Longer! Until the ring is gold")]
    public void A_slow_tap_near_a_foe_was_meant_as_a_blow_or_a_step(Key key, float seconds, bool strikes, string words)
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 8);
        driver.Put<Enemy>("sparring-foe", 2, 1);
        driver.Put<Player>("warrior", 2, 0);
        if (strikes)
            driver.Press(Key.W);
        // Up to 0.4 seconds the press is read as a tap that took too long, at 0.6 as a skill let
        // go too early. Key.W points at the foe above him, Key.A at a free cell.
        driver.Press(key, seconds);
        driver.Run(0.1f);
        Assert.Equal(words, WordsIn(driver));
    }

    /// <summary>After a blow the charge begins anew, so he lets go too early however well he counts.</summary>
    [Theory]
    [InlineData(true, "The blow stopped you! Hold again")]
    [InlineData(false, "Longer! Until the ring is gold")]
    public void Who_let_go_too_early_reads_whether_a_blow_had_stopped_him(bool isStunned, string words)
    {
        using var driver = GameDriver.Start("ground", language: "en").LayFloor(5, 8);
        driver.Put<Enemy>("sparring-foe", 2, 1);
        Player hero = driver.Put<Player>("warrior", 2, 0);
        driver.KeyDown(Key.W);
        driver.Run(0.6f);
        if (isStunned)
            hero.ConditionHandler.AddEffect(StatusType.Stun, 0, hero, this);
        else
            driver.Press(Key.D); // He steps aside, and charges on there.
        driver.Run(0.1f);
        // The half second below has to count from the new charge, so that must have begun first.
        driver.StepUntil(() => hero.IsChargingActiveSkill, maxSeconds: 5);
        // The key has been down for as long as a skill needs by now, yet this charge is just half
        // a second old.
        driver.Run(0.5f);
        driver.KeyUp(Key.W);
        driver.Run(0.1f);
        Assert.Equal(words, WordsIn(driver));
    }

    /// <summary>
    /// The first message that is active, or an empty text if there is none; the tests use the empty
    /// text for silence.
    /// </summary>
    static string WordsIn(GameDriver driver) =>
        driver.FindAll<InGameMessageView>().FirstOrDefault(said => said.IsActive)?.Value ?? "";
}
