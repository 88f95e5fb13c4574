/*
 * Lists what is to be done in one language or in all: missing texts, texts whose Korean or English
 * has changed, mistakes, and translations that lack a word of the list. After the arguments are
 * checked and the content is read, Look runs once for each language and either prints its findings
 * or, with --seen, gathers them in toMark, which is written at the end. It exits with 0 if nothing
 * is missing or wrong, 1 if something is, and 2 if the arguments can't be used.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using Engine;

const string MarksSeen = "--seen";
bool marksSeen = args.Contains(MarksSeen);
// Except also drops repeated arguments. The pattern fails only when no language is left.
if (args.Except([MarksSeen]).ToArray() is not [var askedLanguage, .. var askedTexts])
{
    Console.Error.WriteLine(
        """
        Translator CODE [FILES OR TEXTS] [--seen]

        What is to be written in a language such as de-DE, or in all of them ("all"): everything, or that of a few files
        such as shop.json or of a few texts such as shop.buy, in the form in which content/texts has it. Then what has
        changed in Korean or English since it was translated, and what looks wrong.

        --seen   What it lists as changed, or as without a word of the list, was read and is right as it is. It isn't
                 listed again until its Korean or English changes.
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
// Korean and English are what the others are translated from, so they are never listed here.
string[] languages =
[
    .. content
        .All<GameLanguage>()
        .Select(static language => language.Name)
        .Except([Texts.Korean, Texts.English])
        .Where(code => askedLanguage == Seen.All || code == GameLanguage.CodeOf(content, askedLanguage)),
];
if (languages.Length == 0)
{
    Console.Error.WriteLine($"{askedLanguage} is not among the other languages of content/languages/languages.json.");
    return 2;
}

var check = new TranslationCheck(content, reader, new Fonts(Path.Combine(folder, "fonts")));
// Searched among all texts, not just those with something to do. Otherwise a mistyped name would
// look like a text that is finished.
if (Array.Find(askedTexts, one => !check.All.Any(text => Means(one, text.File, text.Text.Name))) is { } unknown)
{
    Console.Error.WriteLine($"There is no text, and no file of texts, \"{unknown}\".");
    return 2;
}
var foundRight = new Seen(folder);
var history = new History(folder);
JsonSerializerOptions plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
HashSet<TextRecord> toMark = [];
bool isWhole = true;
// &= doesn't stop at the first false, so every language is looked at, even after one that has
// gaps.
foreach (string language in languages)
    isWhole &= Look(language);
if (marksSeen)
{
    // With several languages the texts are marked under Seen.All, which Has accepts for any
    // language. Mark needs all known texts too, since it drops lines whose text has gone or now
    // says something else.
    foundRight.Mark(toMark, languages.Length > 1 ? Seen.All : languages[0], check.All.Select(static text => text.Text));
    Console.WriteLine($"{toMark.Count} marked as seen");
}
return isWhole ? 0 : 1;

// Tells what is to be done in a language, or remembers it to mark it. False when something lacks or is wrong.
bool Look(string language)
{
    Dictionary<string, string> written = Translations.Read(content, language);
    // Only the search for changed texts and lacking words leaves out what was marked as seen.
    // Missing texts and mistakes are listed until they are mended.
    TranslationCheck.Wanted[] missing = [.. check.FindMissing(language).Where(IsAsked)],
        unseen = [.. check.All.Where(text => IsAsked(text) && !foundRight.Has(text.Text, language))];
    (TranslationCheck.Wanted Text, string Was)[] changed = [.. history.FindChanged(language, unseen)];
    (TranslationCheck.Wanted Text, string Lacks)[] strange =
    [
        .. new WordList(content, language).FindStrange(unseen, written),
    ];
    ContentMistake[] mistakes = [.. check.FindMistakes(language).Where(mistake => Names(mistake.File, mistake.Text))];
    // Changed texts and lacking words don't count here, so they alone still give exit code 0.
    bool isRight = missing.Length + mistakes.Length == 0;
    // Nothing of the lists is printed when marking, but gaps and mistakes still decide the result.
    if (marksSeen)
    {
        toMark.UnionWith(changed.Select(static one => one.Text.Text));
        toMark.UnionWith(strange.Select(static one => one.Text.Text));
        return isRight;
    }
    Tell("To be written", InFiles(language, missing.Select(text => (text, Shown(text.Text)))));
    Tell(
        "Korean or English has changed since",
        InFiles(
            language,
            changed.Select(one =>
                (
                    one.Text,
                    Shown(one.Text.Text, $", \"was\": {Json(one.Was)}, \"now\": {Json(written[one.Text.Text.Name])}")
                )
            )
        )
    );
    Tell("Wrong", mistakes.Select(static mistake => $"content/{mistake}"));
    Tell("Without a word of the list (words.json)", strange.Select(static one => one.Lacks));
    Console.WriteLine(
        $"{language}: {missing.Length} to be written, {changed.Length} changed, {mistakes.Length} wrong, "
            + $"{strange.Length} without a word of the list"
    );
    return isRight;
}

bool IsAsked(TranslationCheck.Wanted text) => Names(text.File, text.Text.Name);

// Without any names everything is asked for. "shop.buy" fits that text and a mistake that begins
// "shop.buy:", but not "shop.buyer", thanks to the colon that Means adds to both. "shop.json" also
// fits a file of that name in a subfolder.
bool Names(string file, string text) => askedTexts.Length == 0 || askedTexts.Any(asked => Means(asked, file, text));

// A mistake begins with the name of its text and a colon.
static bool Means(string asked, string file, string text) =>
    file == asked
    || file.EndsWith('/' + asked, StringComparison.Ordinal)
    || $"{text}:".StartsWith($"{asked}:", StringComparison.Ordinal);

// Puts each file's name once above its indented texts, even if they didn't come in one run.
static IEnumerable<string> InFiles(string language, IEnumerable<(TranslationCheck.Wanted Text, string Line)> texts) =>
    texts
        .GroupBy(static one => one.Text.File, static one => $"  {one.Line}")
        .SelectMany(file => file.Prepend($"{language}/{file.Key}"));

// What is in more lands inside the braces, behind the English, so it must bring its own leading
// comma.
string Shown(TextRecord text, string more = "") =>
    $"{Json(text.Name)}: {{ \"ko\": {Json(text.ko)}, \"en\": {Json(text.en)}{more} }}";

string Json(string text) => JsonSerializer.Serialize(text, plain);

static void Tell(string title, IEnumerable<string> lines)
{
    // Gathered first, because a list without lines gets no title either.
    string[] all = [.. lines];
    if (all.Length > 0)
        Console.WriteLine($"# {title}\n{string.Join('\n', all)}\n");
}
