using Engine;
using Server;
using Xunit;

/// <summary>
/// docs/stored.md lists all that is read back. No other test notices a new name: each writes its files with the same
/// code that reads them, while those of players still have the old one.
/// </summary>
public sealed class StoredTableTests
{
    /// <summary>What it means when something is gone, for each table of the page.</summary>
    static readonly IReadOnlyList<string> _losses =
    [
        "The server finds these records by the name of their class, and no account would have them any more. "
            + "Keep the name:",
        "Players' files hold these fields under this name and type, and what they say would be lost. "
            + "Keep both, or keep the old field beside the new one and take its value over after reading:",
        "Players' files hold these values by their number or word, and would mean something else. "
            + "Give new ones numbers of their own:",
    ];

    [Fact]
    public void What_players_have_stored_is_still_found()
    {
        var code = new TypeArguments(
            typeof(WireJson).Assembly,
            typeof(KeyValueStore).Assembly,
            typeof(GameStart).Assembly,
            typeof(Account).Assembly
        );
        var rows = new RecordRows();
        foreach (
            Type type in code.Of(
                typeof(WireJson)
                    .GetMethods()
                    .Where(static method => method.Name is nameof(WireJson.Read) or nameof(WireJson.ReadInto))
            )
        )
            // The server's answers stand in docs/functions.md.
            if (!type.IsGenericType || type.GetGenericTypeDefinition() != typeof(BackendEnvelope<>))
                rows.Add(type);
        IEnumerable<string> ofAccounts = code.Of(typeof(Account).GetMethod(nameof(Account.Get)))
            .Select(static type => $"| `{type.Name}` |")
            .Order(StringComparer.Ordinal);

        var page = new DocsTables("stored.md");
        IEnumerable<string>[] tables = [ofAccounts, rows.Records, rows.Enums];
        string lost = string.Concat(
            page.Read()
                .Zip(tables, static (old, now) => old.SelectMany(PartsOf).Except(now.SelectMany(PartsOf)).ToArray())
                .Zip(_losses, static (gone, loss) => gone.Length == 0 ? "" : $"{loss}\n  {string.Join("\n  ", gone)}\n")
        );
        Assert.True(
            lost.Length == 0,
            lost
                + "If nothing is lost, since nobody has stored it yet or a part of a record has only a new class name, "
                + "change docs/stored.md by hand."
        );
        page.Write(tables);
    }

    /// <summary>"LocalData bgmVolume float". What a missing field is read as may change.</summary>
    static IEnumerable<string> PartsOf(string row)
    {
        string[] cells = row.Split('|', StringSplitOptions.TrimEntries);
        return cells[2].Split(", ").Select(part => $"{cells[1].Trim('`')} {part.Split(" = ")[0]}".TrimEnd());
    }
}
