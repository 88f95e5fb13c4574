using System.Text.Encodings.Web;
using System.Text.Json;
using Engine;

if (args is not [var asked, .. var files])
{
    Console.Error.WriteLine(
        """
        Translator CODE [FILES]    what is to be written in a language such as de-DE, all of it or
                                   that of a few files such as shop.json, in the form in which
                                   content/texts has it, and what looks wrong
        """
    );
    return 2;
}
string folder = ContentFolder.Find(),
    baked = PictureBook.FindFolder();
Content content = GameStart.ReadContent(
    folder,
    PictureBook.Load(baked, Path.Combine(folder, "art", "clips")),
    SoundBook.Load(baked),
    out ContentReader reader
);
if (GameLanguage.CodeOf(content, asked) is not { } language || language is Texts.Korean or Texts.English)
{
    Console.Error.WriteLine($"{asked} is not among the other languages of content/languages/languages.json.");
    return 2;
}

var check = new TranslationCheck(content, reader, new Fonts(Path.Combine(folder, "fonts")));
Dictionary<string, string> written = Translations.Read(content, language);
JsonSerializerOptions plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
TranslationCheck.Wanted[] missing = [.. check.FindMissing(language).Where(text => IsAsked(text.File))],
    changed = [.. new History(folder, language).FindChanged(check.All).Where(text => IsAsked(text.File))];
ContentMistake[] mistakes = [.. check.FindMistakes(language).Where(mistake => IsAsked(mistake.File))];
string[] strange =
[
    .. new WordList(content, language).FindStrange(check.All.Where(text => IsAsked(text.File)), written),
];

List("To be written", missing);
List("Korean or English has changed since", changed);
Tell("Wrong", mistakes.Select(static mistake => $"content/{mistake}"));
Tell("Without a word of the list (words.json)", strange);
Console.WriteLine(
    $"{language}: {missing.Length} to be written, {changed.Length} changed, {mistakes.Length} wrong, "
        + $"{strange.Length} without a word of the list"
);
return missing.Length + mistakes.Length == 0 ? 0 : 1;

bool IsAsked(string file) =>
    files.Length == 0 || files.Any(one => file == one || file.EndsWith('/' + one, StringComparison.Ordinal));

void List(string title, IEnumerable<TranslationCheck.Wanted> texts) =>
    Tell(
        title,
        texts
            .GroupBy(static text => text.File)
            .SelectMany(file =>
                file.Select(text =>
                        $"  {Json(text.Text.Name)}: {{ \"ko\": {Json(text.Text.ko)}, \"en\": "
                        + $"{Json(text.Text.en)}"
                        + $"{(written.TryGetValue(text.Text.Name, out string? now) ? $", \"now\": {Json(now)}" : "")}"
                        + $" }}"
                    )
                    .Prepend($"{language}/{file.Key}")
            )
    );

string Json(string text) => JsonSerializer.Serialize(text, plain);

static void Tell(string title, IEnumerable<string> lines)
{
    string[] all = [.. lines];
    if (all.Length > 0)
        Console.WriteLine($"# {title}\n{string.Join('\n', all)}\n");
}
