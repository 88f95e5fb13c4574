/*
 * Tests a single blessing: how its tags are drawn, how they are restored from a save, how far its
 * grades rise, and what a gain in maximum health heals. Blessings are built from records made of
 * short texts such as "Power Time", which Tags parses and Text turns back for comparison. Chance
 * is seeded, and where the number of draws matters CountedChance counts them.
 */
using Engine;
using Xunit;
using static BlessTag;

public sealed class BlessInstanceTests : IDisposable
{
    readonly Game _game = new();

    /// <summary>
    /// Some blessings below are built without a chance of their own.
    /// </summary>
    public BlessInstanceTests() => _game.Add<IChance>(new SeededChance(1));

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// One draw decides on Oblivion and one more picks each tag, so two tags cost three. A count of
    /// -1 takes both tags, and 5 is cut to the two there are. With Oblivion certain, the other tags
    /// come along without further draws, except Joker.
    /// </summary>
    [Theory]
    [InlineData("Power Time", 0, -1, "Power Time", 3)]
    [InlineData("Power Power", 0, 2, "Power", 3)] // Two lots, one tag.
    [InlineData("Power Time", 0, 5, "Power Time", 3)]
    [InlineData("Power Time Joker", 100, 1, "Oblivion Power Time", 1)]
    [InlineData("Joker", 0, 1, "Joker", 2)]
    [InlineData("", 0, 1, "", 1)]
    public void Tags_are_drawn_from_the_record(string possible, float oblivion, int count, string expected, int draws)
    {
        Bless record = Record(new BlessBuff(), possible);
        record.oblivionChancePercentage = oblivion;
        var chance = new CountedChance();
        var blessing = new BlessInstance(record, chance, "id", count);
        // The order counts only where Oblivion, which matches everything, comes first.
        string tags = Text(oblivion > 0 ? blessing.ActiveTags : blessing.ActiveTags.Order());
        Assert.Equal((expected, "id", draws), (tags, blessing.InstanceID, chance.Draws));
        // Without a given id it makes one of 36 characters, the length of a GUID with hyphens.
        Assert.Equal(36, new BlessInstance(record, count).InstanceID.Length);
    }

    [Fact]
    public void A_joker_becomes_one_that_matches_everything_once()
    {
        using var game = new Game(log: new TestLog());
        var chance = new CountedChance();
        game.Add<IChance>(chance);
        SleepingManagers.Add();
        var joker = new BlessInstance(Record(new JokerBuff(), "Power Joker Scale"), chance, null, 1);
        // A joker starts without tags and draws nothing; its record's tags come only with the
        // change, where Oblivion takes the lead and Joker is left out.
        Assert.Equal((0, 0), (joker.ActiveTags.Count, chance.Draws));
        Assert.True(joker.TryTransformJokerBlessingAfterCurseBreak());
        Assert.Equal("Oblivion Power Scale", Text(joker.ActiveTags));
        Assert.False(joker.TryTransformJokerBlessingAfterCurseBreak());
        // A blessing with an ordinary buff never becomes one.
        Assert.False(new BlessInstance(Record(new BlessBuff(), "Power"), 1).TryTransformJokerBlessingAfterCurseBreak());
    }

    [Fact]
    public void Grades_end_at_three()
    {
        var blessing = new BlessInstance(Record(new BlessBuff(), "Power Time"), -1);
        int told = 0;
        blessing.OnGradeUpgraded += () => told++;
        // One more than fits: the fourth changes nothing and isn't told. Scale is no tag of this
        // blessing, so it stays at 0 without a call, which leaves three in all.
        for (int i = 0; i < 4; i++)
            blessing.AddBonusGradeForTag(Power, 1);
        blessing.AddBonusGradeForTag(Scale, 1);
        Assert.Equal(
            (3, 0, 0, 3),
            (blessing.GetGradeForTag(Power), blessing.GetGradeForTag(Time), blessing.GetGradeForTag(Scale), told)
        );
        blessing.ResetAllBonusGrades();
        // The base grade holds for both tags. Power stays at 2, while Time would reach 2 + 2 = 4
        // and is cut to 3.
        blessing.SetBaseGrade(2);
        blessing.AddBonusGradeForTag(Time, 2);
        Assert.Equal((2, 3), (blessing.GetGradeForTag(Power), blessing.GetGradeForTag(Time)));
    }

    /// <summary>
    /// Saved tags that the record doesn't have are dropped. If none is left, the record's first tag
    /// that isn't Joker steps in. Oblivion is kept and brings the record's tags with it.
    /// </summary>
    [Theory]
    [InlineData("Power Time", "Oblivion", "Oblivion Power Time")]
    [InlineData("Power", "Chance", "Power")]
    [InlineData("Power Time", "Scale 99 -1", "Power")]
    [InlineData("Power Time", "Time Power", "Time Power")] // The first one gives the colour.
    [InlineData("Joker Time", "", "Time")]
    public void Saved_tags_fit_the_record(string possible, string saved, string expected)
    {
        var blessing = new BlessInstance(Record(new BlessBuff(), possible), 1);
        // Grade 7 is cut to 3, and a value that is no number becomes 0.
        blessing.RestoreSavedState(7, Tags(saved), float.NaN, null);
        Assert.Equal((expected, 3, 0), (Text(blessing.ActiveTags), blessing.BaseGrade, blessing.customStateValue));
    }

    [Fact]
    public void Only_what_is_more_than_ever_heals()
    {
        var state = new BlessingMaxHpRecoveryState();
        // The first record only sets the mark from which gains are measured, so nothing is healed.
        state.Record(10, 0.1f, out float constant, out float percent);
        Assert.Equal((0, 0), (constant, percent));
        // The constant rises from 10 to 15 and heals the 5 in between. The percentage falls below
        // its highest value, which stays at 0.1 and heals nothing.
        state.Record(15, 0.05f, out constant, out percent);
        Assert.Equal((5, 0, 15, 0.1f), (constant, percent, state.maximumConstant, state.maximumPercent));
    }

    static Bless Record(BlessBuff buff, string tags) => BoardGame.Record(buff, [.. Tags(tags)]);

    /// <summary>
    /// Enum.Parse also accepts numbers that stand for no tag, which is how 99 and -1 get into a
    /// saved state.
    /// </summary>
    static IEnumerable<BlessTag> Tags(string text) =>
        text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Enum.Parse<BlessTag>);

    static string Text(IEnumerable<BlessTag> tags) => string.Join(' ', tags);

    /// <summary>
    /// Passes draws on to a seeded chance and counts them. Part isn't expected here, so a call to
    /// it fails the test instead of going uncounted.
    /// </summary>
    sealed class CountedChance : IChance
    {
        readonly SeededChance _chance = new(3);

        public int Draws { get; private set; }

        public float Part() => throw new NotSupportedException();

        public double NextDouble() => Counted(_chance.NextDouble());

        public int Next(int least, int below) => Counted(_chance.Next(least, below));

        T Counted<T>(T drawn)
        {
            Draws++;
            return drawn;
        }
    }
}
