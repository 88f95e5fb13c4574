using System.Diagnostics;
using System.Reflection;
using System.Text.RegularExpressions;
using Engine;

/// <summary>
/// Makes a game with all records, templates, screens and pictures once more under other names. Nothing leads to the
/// copies, so a start that takes longer grows with the content.
/// </summary>
static partial class TwiceTheContent
{
    const string Twin = "-twin";

    static readonly FolderAttribute[] _folders =
    [
        .. new[] { typeof(GameStart), typeof(Component), typeof(ContentRecord) }
            .SelectMany(one => one.Assembly.GetTypes())
            .SelectMany(type => type.GetCustomAttributes<FolderAttribute>()),
    ];

    /// <returns>
    /// The program. It looks for content and pictures above itself, so they lie in `folder` as in a checkout.
    /// </returns>
    public static string Make(string folder, string program)
    {
        string content = ContentFolder.Find(),
            baked = PictureBook.FindFolder(),
            checkout = FolderOf(content);
        foreach (string part in new[] { content, baked, FolderOf(program) })
        foreach (string file in Directory.EnumerateFiles(part, "*", SearchOption.AllDirectories))
        {
            Directory.CreateDirectory(FolderOf(Moved(file)));
            File.Copy(file, Moved(file));
            if (part == content)
                AddTwin(Moved(file), Path.GetRelativePath(content, file).Replace('\\', '/'));
        }

        string baker = Path.Combine(checkout, "artifacts", "bin", "Baker", "release", "Baker.dll");
        Published.Run("dotnet", [baker, "bake"], folder);
        // A check would refuse some copies, whose names must fit what they hold.
        CheckedContent.SetMark(Moved(content), Moved(baked));
        return Moved(program);

        string Moved(string path) => Path.Combine(folder, Path.GetRelativePath(checkout, path));
    }

    static string FolderOf(string path) => Path.GetDirectoryName(path)!; // Only the root of a disk lies in none.

    static void AddTwin(string file, string path)
    {
        string ending = Path.GetExtension(file),
            twin = Path.ChangeExtension(file, null) + Twin + ending;
        if (ending is ".xml" or ".svg")
            File.Copy(file, twin);
        if (ending is not ".json" || Translations.Holds(path))
            return;
        FolderAttribute[] owners =
        [
            .. _folders.Where(folder => folder.Paths.Any(its => path.StartsWith(its + "/", StringComparison.Ordinal))),
        ];
        if (owners.Length > 0)
        {
            string records = Number().Replace(File.ReadAllText(file), "${0}9");
            File.WriteAllText(
                twin,
                owners.Any(folder => folder.Many) ? Name().Replace(records, "${0}" + Twin) : records
            );
        }
    }

    /// <summary>Finds the place before each number by which something is known, for one more digit.</summary>
    [GeneratedRegex(@"""\w*I[dD]"": *(?=\d)")]
    private static partial Regex Number();

    /// <summary>Finds the name of each record in a file of many.</summary>
    [GeneratedRegex(@"^  ""[^""]+", RegexOptions.Multiline)]
    private static partial Regex Name();
}
