/*
 * Checks the Markdown pages and the source code against each other by reading both from disk,
 * starting at the folder above the content folder. Regular expressions pick paths, links and
 * member names out of the pages; these are then looked up on the disk or by reflection. The tests
 * gather what is missing into a list and compare it with an empty one, or check item by item, so a
 * failure names the culprits. Several first make sure that they found something to check, since an
 * empty search would pass unnoticed.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Engine;
using Xunit;

/// <summary>The docs lead to files, and files move. Summaries in the code are whole.</summary>
public sealed partial class DocsTests
{
    static readonly string _home = Path.GetFullPath(Path.Combine(ContentFolder.Find(), ".."));

    [Fact]
    public void Each_path_in_the_docs_is_there_or_written_right_below()
    {
        string[] pages = [Path.Combine(_home, "README.md"), .. Pages("docs"), .. Pages("content"), .. Pages("tools")];
        Assert.NotEmpty(pages);
        Assert.Empty(pages.SelectMany(Lost));
    }

    /// <summary>Only of types that there are: a recipe also names those that the reader writes.</summary>
    [Fact]
    public void Each_member_that_the_docs_name_is_there()
    {
        // Both assemblies go into one lookup by simple name, so a name can stand for several
        // types. It is enough if one of them has the member.
        ILookup<string, Type> types = new[] { typeof(PlayerController), typeof(Component) }
            .SelectMany(static known => known.Assembly.GetTypes())
            .ToLookup(static type => type.Name);
        string[] lost =
        [
            .. Pages("docs")
                .SelectMany(static page => Members().Matches(File.ReadAllText(page)))
                .Where(name => types[name.Groups[1].Value] is var owners && owners.Any() && !owners.Any(Has(name)))
                .Select(static name => name.Value),
        ];
        Assert.Empty(lost);

        // Group 1 is the type and group 2 the member. FlattenHierarchy adds inherited public and
        // protected statics; private members of a base class are not found through a derived type.
        static Func<Type, bool> Has(Match name) =>
            owner =>
                owner
                    .GetMember(
                        name.Groups[2].Value,
                        BindingFlags.Public
                            | BindingFlags.NonPublic
                            | BindingFlags.Instance
                            | BindingFlags.Static
                            | BindingFlags.FlattenHierarchy
                    )
                    .Length > 0;
    }

    /// <summary>The links of the table lead to where one begins to read.</summary>
    [Fact]
    public void Each_subject_around_a_run_is_in_the_table()
    {
        string page = File.ReadAllText(Path.Combine(_home, "docs/inside.md"));
        string[] folders = Directory.GetDirectories(Path.Combine(_home, "src/Game/outgame"));
        Assert.NotEmpty(folders);
        // The line break in front ties the name to the start of a table row, so a mention
        // elsewhere in the page does not count. A row whose folder is gone is not noticed here.
        Assert.All(folders, folder =>
            Assert.Contains($"\n| `{Path.GetFileName(folder)}` |", page, StringComparison.Ordinal)
        );
    }

    [Fact]
    public void Each_summary_in_the_code_ends()
    {
        string[] files =
        [
            .. new[] { "src", "tests", "tools", "bench" }.SelectMany(static folder =>
                Directory.GetFiles(Path.Combine(_home, folder), "*.cs", SearchOption.AllDirectories)
            ),
        ];
        Assert.NotEmpty(files);
        Assert.All(files, static file => Assert.True(AreSummariesWhole(File.ReadLines(file)), file));
    }

    static bool AreSummariesWhole(IEnumerable<string> code)
    {
        // The lines are joined first, because a tag often closes some lines below where it opens.
        string summaries = string.Concat(code.Select(static line => line.Trim()).Where(IsSummary));
        // Compares counts, not nesting. The space or bracket after the name keeps "<paramref" from
        // being counted as "<param".
        return new[] { "summary", "param", "returns" }.All(tag =>
            Regex.Count(summaries, $"<{tag}[ >]") == Regex.Count(summaries, $"</{tag}>")
        );
    }

    static bool IsSummary(string line) => line.StartsWith("///", StringComparison.Ordinal);

    static string[] Pages(string folder) =>
        Directory.GetFiles(Path.Combine(_home, folder), "*.md", SearchOption.AllDirectories);

    /// <summary>
    /// Yields one message for each missing path, with the page and a line number that counts from
    /// 1.
    /// </summary>
    static IEnumerable<string> Lost(string page)
    {
        string[] lines = File.ReadAllLines(page);
        for (int i = 0; i < lines.Length; i++)
        {
            // A recipe names the file first, and shows then what the reader writes into it.
            bool isWritten =
                lines
                    .Skip(i + 1)
                    .FirstOrDefault(static line => line.Length > 0)
                    ?.StartsWith("```", StringComparison.Ordinal) == true;
            // Links are checked even above a code block and count from the folder of their page.
            // Bare paths count from the home folder and are skipped when the next line that isn't
            // empty opens a code block.
            IEnumerable<string> paths = Links()
                .Matches(lines[i])
                .Select(link => Path.Combine(Path.GetDirectoryName(page) ?? _home, link.Groups[1].Value));
            if (!isWritten)
                paths = paths.Concat(Paths().Matches(lines[i]).Select(static path => Path.Combine(_home, path.Value)));
            foreach (string path in paths.Where(static path => !IsThere(path)))
                yield return $"{Path.GetRelativePath(_home, page)}:{i + 1}: {Path.GetRelativePath(_home, path)}";
        }
    }

    /// <summary>Capitals stand for any name: "song-NAME.track".</summary>
    static bool IsThere(string path) =>
        Path.Exists(path)
        || Path.GetDirectoryName(path) is { } folder
            && Directory.Exists(folder)
            && Directory.EnumerateFileSystemEntries(folder, AnyName().Replace(Path.GetFileName(path), "*")).Any();

    /// <summary>
    /// A target with a colon or a hash does not match at all, so web addresses and links to a
    /// heading are passed over.
    /// </summary>
    [GeneratedRegex(@"\]\(([^)#:]+)\)")]
    private static partial Regex Links();

    /// <summary>
    /// The last character must be a letter, digit, underscore or slash, which leaves out the full
    /// stop of a sentence: "see docs/inside.md." gives "docs/inside.md". The look-behind skips
    /// folder names in the middle of a longer path.
    /// </summary>
    [GeneratedRegex(@"(?<![\w/.-])(src|content|tests|demos|docs|tools|bench)/[\w./-]*[\w/]")]
    private static partial Regex Paths();

    /// <summary>
    /// From "`Component.Lifetime`" it takes "Component" and "Lifetime". The member needs a small
    /// letter after its capitals, so names all in capitals are not checked, and neither are file
    /// names that go on with ".cs".
    /// </summary>
    [GeneratedRegex(@"`([A-Z]\w+)\.([A-Z]+[a-z]\w*)\b(?!\.cs)")]
    private static partial Regex Members();

    /// <summary>
    /// Four capitals or more become a wildcard; shorter runs are taken literally. It is applied to
    /// the last part of a path, so the folder must exist as written.
    /// </summary>
    [GeneratedRegex(@"[A-Z]{4,}")]
    private static partial Regex AnyName();
}
