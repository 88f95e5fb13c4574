using System.Text.RegularExpressions;
using Engine;
using Xunit;

/// <summary>
/// docs/copies.md shows what the saves of two devices know of each other while a player goes from one to the other.
/// </summary>
public sealed partial class CopiesPageTests : GoodsOnDevices
{
    readonly List<string> _rows = [];

    /// <summary>A short word for each random name and each fingerprint so far.</summary>
    readonly Dictionary<string, string> _words = [];
    int _starts,
        _runs,
        _fingerprints;

    [Fact]
    public void The_page_about_copies_shows_what_is_stored()
    {
        // The first copy is older than his purchase, as in most games.
        Save.Copies.Want();
        Driver.Run(3);
        Save.Local.runCount = Save.Local.normalRunCount = 5;
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        GoTo(Laptop);
        Note(Home, "At home he buys health for the next run");
        Enter();
        Climb(2);
        GoTo(Home);
        Note(Laptop, "On the laptop he begins the run and comes to the third floor");
        Continue();
        Climb(3);
        GiveUp();
        Run.Waking.Come(hasFallen: true);
        Driver.Run(8);
        GoTo(Laptop);
        Note(Home, "At home he goes on with the run, gives it up, and comes back to the camp");
        GoTo(Home);
        Note(Laptop, "On the laptop he only looks into the camp");
        // The first table is about the decisions.
        Write(table: 1);
    }

    [Fact]
    public void The_page_about_copies_shows_goods_that_come_beside_a_run()
    {
        Driver.Server.IsCut = true;
        Enter();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Save.ActiveRun.inventory.karmaShopPermHp = 2;
        Driver.WaitForPlay();
        Assert.True(Run.TryStartSpecialModeFromLobby(GameModeType.Classic, 1, 1, "", 0));
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
        Devices.Close(Driver);
        Note(Laptop, "On the laptop he buys health and begins a challenge, while a run goes on at home without a line");
        Play(atHome);
        Driver.Server.IsCut = false;
        // The server refuses the first copy.
        AwaitCopy();
        AwaitCopy();
        Note(Home, "At home the line is back, and the health comes beside the run");
        EndRun();
        GoTo(Home);
        Enter();
        EndRun();
        GoTo(Laptop);
        Note(Home, "He gives that run up, and the next one uses up the health");
        Assert.Equal(0, Save.ActiveRun.inventory.karmaShopPermHp);
        GoTo(Home);
        Note(Laptop, "On the laptop, the health is gone, too");
        Write(table: 2);
    }

    void Write(int table)
    {
        var page = new DocsTables("copies.md");
        List<List<string>> tables = page.Read();
        tables[table] = _rows;
        page.Write(tables);
    }

    /// <summary>Writes down what the save of a device knows after the game was closed there.</summary>
    void Note(ForgetfulFiles disk, string deed)
    {
        SaveCopyMark mark = new SaveText().Read(disk.Read("gameSave.json")).local.serverCopy;
        // Each start of the game has a name of its own: A, B, C and so on.
        if (!_words.ContainsKey(mark.device))
            _words[mark.device] = $"{(char)('A' + _starts++)}";
        string earlier = string.Join(' ', mark.earlier.Distinct()),
            things = string.Join(' ', mark.thingsFrom),
            row = $"| `{mark.Name}` | {deed} | `{earlier}` | `{mark.from}` | `{things}` | `{mark.run}` |";
        row = LongWord().Replace(row, name => WordFor(name.Value)).Replace("``", "");
        // How long a way takes depends on when the server answers.
        _rows.Add(SecondsInRun().Replace(row, "s"));
    }

    string WordFor(string name)
    {
        if (!_words.TryGetValue(name, out string word))
            _words[name] = word = name.StartsWith("run_") ? $"run{++_runs}" : $"{(char)('a' + _fingerprints++)}";
        return word;
    }

    [GeneratedRegex(@"(?<=run\d/\d+/)\d+")]
    private static partial Regex SecondsInRun();

    [GeneratedRegex("\\w{16,}")]
    private static partial Regex LongWord();
}
