using Xunit;

/// <summary>
/// The tables of a page in docs/ that tests write. They show what others rely on, so that nobody changes it unseen.
/// </summary>
sealed class DocsTables(string page)
{
    readonly string _path = Path.Combine(ContentFolder.Find(), "..", "docs", page);

    /// <summary>The rows of each table.</summary>
    public List<List<string>> Read()
    {
        List<List<string>> tables = [];
        foreach (string line in File.ReadLines(_path))
            if (IsHead(line))
                tables.Add([]);
            else if (IsRow(line))
                tables[^1].Add(line);
        return tables;
    }

    /// <summary>Fails if the tables had other rows, so that somebody looks at what has changed.</summary>
    public void Write(params IEnumerable<IEnumerable<string>> tables)
    {
        string[] old = File.ReadAllLines(_path);
        var next = new Queue<IEnumerable<string>>(tables);
        string[] real =
        [
            .. old.Where(static line => !IsRow(line))
                .SelectMany(line => IsHead(line) ? next.Dequeue().Prepend(line) : [line]),
        ];
        if (real.SequenceEqual(old))
            return;
        File.WriteAllLines(_path, real);
        Assert.Fail(
            $"docs/{page} was written anew. Look at what changed:\n"
                + string.Join('\n', [.. real.Except(old).Select(Added), .. old.Except(real).Select(Gone)])
        );

        static string Added(string line) => "+ " + line;
        static string Gone(string line) => "- " + line;
    }

    /// <summary>All rows stand below such a line.</summary>
    static bool IsHead(string line) => line.StartsWith("| ---", StringComparison.Ordinal);

    static bool IsRow(string line) => line.StartsWith("| `", StringComparison.Ordinal);
}
