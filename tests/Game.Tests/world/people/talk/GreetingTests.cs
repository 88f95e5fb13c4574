/*
 * Checks which greeting a Talker picks for what has happened to the player, and that spoken lines
 * fit their balloons. Tests first write the facts into the save, through Come and the record of
 * earlier visits, and then let Greet return the name of the line just spoken. The save is reached
 * through a static instance, so the constructor has to start the driver before anything touches
 * it.
 */
using Engine;
using Xunit;

/// <summary>Hazel and Zeriz greet the player as he comes to them.</summary>
public sealed class GreetingTests : IDisposable
{
    /// <summary>About as often as somebody comes in a hundred hours.</summary>
    const int Visits = 450,
        MostOfOne = 25;

    readonly WallClock _time = new(new(2027, 1, 5, 12, 0, 0, TimeSpan.Zero));
    readonly GameDriver _driver;

    public GreetingTests() => _driver = GameDriver.Start("1.Game", wallClock: _time);

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static LastRunSave LastRun => Save.Local.lastRun;

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The numbers are visits, fellOn, karma, bossFalls, wins and daysAway. Most cases change one
    /// fact against 20 visits and a karma of 5: one fall to a boss gives "boss" and two give
    /// "boss.again", 4 days away give "days" and 30 give "weeks".
    /// </summary>
    [Theory]
    [InlineData("hazel.greeting.about", 1, 2, 5)]
    [InlineData("hazel.says.quick", 20, 2, 5)]
    [InlineData("hazel.says.so-close", 20, 9, 5)]
    [InlineData("hazel.says.boss", 20, 10, 5, 1)]
    [InlineData("hazel.says.boss.again", 20, 10, 5, 2)]
    [InlineData("hazel.says.won", 20, 0, 5, 0, 1)]
    [InlineData("hazel.says.won.often", 20, 0, 5, 0, 3)]
    [InlineData("hazel.says.days", 20, 0, 5, 0, 0, 4)]
    [InlineData("hazel.says.weeks", 20, 0, 5, 0, 0, 30)]
    [InlineData("hazel.says.no-karma", 20, 0, 0)]
    [InlineData("hazel.says.much-karma", 20, 0, 9)]
    public void Hazel_first_says_what_is_special(
        string said,
        int visits,
        int fellOn,
        int karma,
        int bossFalls = 0,
        int wins = 0,
        int daysAway = 0
    )
    {
        // The last visit is counted back from Guest.Today, so the cases need no date of their own.
        Save.Local.metPeople["hazel"] = new() { visits = visits, lastDay = Guest.Today - daysAway };
        Come(fellOn, bossFalls, wins, karma);
        Assert.Equal(said, Greet(new(TalkOf("hazel"))));
    }

    /// <summary>
    /// Whatever happens to the player, or never does: nobody greets him twice in a row alike, nor too often in
    /// all.
    /// </summary>
    [Theory]
    [InlineData("hazel", true)]
    [InlineData("hazel", false)]
    [InlineData("zeriz", true)]
    [InlineData("zeriz", false)]
    public void No_greeting_wears_out(string person, bool isLively)
    {
        // The fixed seed brings the same visits each time, so a failure can be repeated.
        var chance = new Random(1);
        // One talker serves all the visits, so whatever it remembers of earlier greetings has its
        // effect.
        var talker = new Talker(TalkOf(person));
        List<string> heard = [];
        for (int visit = 0; visit < Visits; visit++)
        {
            // In a lively life about every third visit follows a win, and the others follow a fall
            // on floor 1 to 10, where 10 counts as a fall to the boss. In a quiet one each visit
            // follows a fall on floor 4 with a karma of 4.
            bool hasWon = isLively && chance.Next(3) == 0;
            int floor = isLively ? chance.Next(1, 11) : 4;
            int karma = isLively ? chance.Next(12) : 4;
            Come(hasWon ? 0 : floor, !hasWon && floor == 10 ? 1 : 0, hasWon ? 1 : 0, karma);
            heard.Add(Greet(talker));
        }
        Assert.DoesNotContain(heard.Zip(heard.Skip(1)), static pair => pair.First == pair.Second);
        // With 450 visits and at most 25 for one line, a person needs at least 18 different
        // greetings, even in a quiet life.
        Assert.InRange(heard.CountBy(static line => line).Max(static line => line.Value), 1, MostOfOne);
        // Something special comes often, and something else as well.
        if (isLively && person == "hazel")
            Assert.InRange(heard.Count(IsSpecial), Visits / 4, Visits * 3 / 4);

        // A line is special when it has at least one condition. Integer division makes the bounds
        // above 112 and 337.
        bool IsSpecial(string name) =>
            TalkOf(person).greetings.Exists(line => line.text.Name == name && line.when.Count > 0);
    }

    [Fact]
    public void All_lines_fit_in_every_language()
    {
        const int MostLines = 3;
        List<string> wrong = [];
        Text hazel = Popups.Open<KarmaShopPopup>().Object.Get<KarmaUIController>().chatBalloon.chat,
            zeriz = Popups.Open<NPCShopPopupUI>().chatBallonText;
        TextRecord[] bosses =
        [
            .. _driver
                .Content.All<EnemyData>()
                .Where(static one => one.bossBattleSettings is not null)
                .Select(static one => one.displayName),
        ];
        foreach (GameLanguage language in _driver.Content.All<GameLanguage>().Where(static one => one.isComplete))
        {
            Texts texts = Game.Of<Texts>();
            texts.Language = language.Name;
            // Length in characters picks the name, and each line is then measured with it filled
            // in.
            string longest = bosses.Select(texts.Of).MaxBy(static name => name.Length)!; // There are bosses.
            foreach ((string person, Text balloon) in new[] { ("hazel", hazel), ("zeriz", zeriz) })
            foreach (SpokenLine line in AllOf(TalkOf(person)))
            {
                balloon.Value = Texts.FillOrKeep(texts.Of(line.text), longest);
                balloon.Object.Get<Box>().LayoutNow();
                float width = balloon.Object.Get<Box>().Size.X,
                    height = balloon.Preferred(float.MaxValue).Y;
                // The height without a width limit is that of unwrapped text, so 20 would allow 61
                // for three lines. The width is checked too, since a word that can't be broken may
                // stick out.
                if (balloon.Preferred(width) is var size && (size.X > width || size.Y > MostLines * height + 1))
                    wrong.Add($"{language.Name} {line.text}: {balloon.Value}");
            }
        }
        Assert.True(wrong.Count == 0, string.Join("\n", wrong));
    }

    PersonTalk TalkOf(string person) => _driver.Content.Get<PersonTalk>(person);

    /// <summary>
    /// A new kind of line has to be joined in here, or its length goes unchecked.
    /// </summary>
    static IEnumerable<SpokenLine> AllOf(PersonTalk talk) =>
        [.. talk.greetings, .. talk.browsing, .. talk.thanks, .. talk.newGoods, .. talk.refusals, .. talk.farewells];

    static string Greet(Talker talker)
    {
        talker.Greet();
        return talker.Newest!.text.Name; // He has just spoken.
    }

    /// <summary>
    /// Replaces the whole record, so nothing of an earlier visit stays in it. A boss is named only
    /// if there were falls to him.
    /// </summary>
    static void Come(int fellOn, int bossFalls, int wins, int karma)
    {
        Save.Local.lastRun = new()
        {
            fellOn = fellOn,
            boss = bossFalls > 0 ? "king-slime" : "",
            bossFalls = bossFalls,
            wins = wins,
        };
        Save.Runtime.karmaLevelPoints = karma;
    }
}
