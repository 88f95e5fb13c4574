using System.Text.RegularExpressions;
using Engine;
using Xunit;

/// <summary>
/// docs/copies.md shows what the saves of two devices know of each other while a player goes from one to the other.
/// </summary>
public sealed partial class CopiesPageTests : TwoDevices
{
    readonly List<string> _rows = [];

    /// <summary>A short word for each random name and each fingerprint so far.</summary>
    readonly Dictionary<string, string> _words = [];
    int _fingerprints;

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
        var page = new DocsTables("copies.md");
        // The first table is about the decisions.
        page.Write(page.Read()[0], _rows);
    }

    /// <summary>Writes down what the save of a device knows after the game was closed there.</summary>
    void Note(ForgetfulFiles disk, string deed)
    {
        SaveCopyMark mark = new SaveText().Read(disk.Read("gameSave.json")).local.serverCopy;
        // Each start of the game has a name of its own: A, B, C and so on.
        _words[mark.device] = $"{(char)('A' + _rows.Count)}";
        string earlier = string.Join(' ', mark.earlier.Distinct()),
            row = $"| `{mark.Name}` | {deed} | `{earlier}` | `{mark.from}` | `{mark.run}` |";
        row = LongWord().Replace(row, name => WordFor(name.Value)).Replace("``", "");
        // How long a way takes depends on when the server answers.
        _rows.Add(SecondsInRun().Replace(row, "s"));
    }

    string WordFor(string name)
    {
        if (!_words.TryGetValue(name, out string word))
            _words[name] = word = name.StartsWith("run_") ? "run" : $"{(char)('a' + _fingerprints++)}";
        return word;
    }

    [GeneratedRegex(@"(?<=run/\d+/)\d+")]
    private static partial Regex SecondsInRun();

    [GeneratedRegex("\\w{16,}")]
    private static partial Regex LongWord();
}
