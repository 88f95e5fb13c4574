using System.Diagnostics;
using System.Reflection;
using System.Text.RegularExpressions;
using Engine;

/// <summary>
/// Copies the game and adds a twin of each record, template, screen and picture under another name. Nothing uses the
/// twins. So if the copy starts more slowly, every new file of content will make the game start more slowly, too.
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
    /// The copied program. It looks for content and pictures in the folders above it, so `folder` is laid out like a
    /// checkout.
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
        // Counts as checked: a real check would refuse twins whose name has to match what they hold.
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

    /// <summary>Matches what stands before the digits of each id, where one more digit is put in.</summary>
    [GeneratedRegex(@"""\w*I[dD]"": *(?=\d)")]
    private static partial Regex Number();

    /// <summary>Matches the name of each record in a file that holds several.</summary>
    [GeneratedRegex(@"^  ""[^""]+", RegexOptions.Multiline)]
    private static partial Regex Name();
}
