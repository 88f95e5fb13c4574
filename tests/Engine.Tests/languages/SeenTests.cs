/*
 * Plays through the history of one text in a real git repository and checks when its German
 * translation is listed as out of date. Say writes the English, and the German if given, and
 * commits both; Changed asks Seen and History what is still to be read; MarkAll notes in Seen that
 * it has been read. All state lies in the planted folder and its commits, so the helpers make new
 * readers on each call and see what was written last.
 */
using System.Diagnostics;
using Engine;
using Xunit;

/// <summary>What the translators' tool lists as changed.</summary>
public sealed class SeenTests : IDisposable
{
    readonly PlantedContent _folder = new();

    /// <summary>
    /// Reads the whole content again on each use, so it must be asked for after the files were
    /// written, not kept from before.
    /// </summary>
    IReadOnlyCollection<TranslationCheck.Wanted> Wanted
    {
        get
        {
            ContentReader reader = _folder.Reader();
            return new TranslationCheck(
                reader.Read(),
                reader,
                new Fonts(Path.Combine(ContentFolder.Find(), "fonts"))
            ).All;
        }
    }

    public SeenTests()
    {
        _folder.With("languages/languages.json", """{ "de-DE": { "title": "Deutsch", "hello": "Hallo!" } }""");
        // Say commits, so the repository has to exist before the first test step. The languages
        // file is added along with the first commit.
        Git("init", "-q");
    }

    public void Dispose() => _folder.Dispose();

    [Fact]
    public void A_text_that_was_changed_alone_is_listed_until_somebody_has_read_its_translation()
    {
        Say("Key", german: "Schlüssel");
        Assert.Empty(Changed());
        Say("A key");
        Assert.Equal("key was Key", Assert.Single(Changed()));
        // Marking French leaves German as it was: what was read is kept for each language apart.
        MarkAll("fr-FR");
        Assert.Equal("key was Key", Assert.Single(Changed()));
        MarkAll("de-DE");
        Assert.Empty(Changed());
        // The mark was for "A key" only, so a further change lists the text again. The old English
        // shown is "Key", with which the translation was written, not the "A key" that was marked.
        Say("A golden key");
        Assert.Equal("key was Key", Assert.Single(Changed()));
        MarkAll(Seen.All);
        Assert.Empty(Changed());
        // What stood there for earlier texts is gone.
        Assert.Single(File.ReadLines(Path.Combine(_folder.FullPath, "languages", "seen.txt")));
        // English and German change in one commit, so the translation counts as new and nothing
        // needs to be marked.
        Say("A silver key", german: "Ein silberner Schlüssel");
        Assert.Empty(Changed());
    }

    [Fact]
    public void A_text_that_was_the_last_of_its_file_is_not_new_because_another_one_came()
    {
        Say("Key", german: "Schlüssel");
        Say("A key");
        // Its line gets a comma, which is no new translation.
        WriteGerman(
            """
            {
              "key": "Schlüssel",
              "other": "Anderes"
            }
            """
        );
        // The German file is changed but not committed yet. After the next Say it is, and the
        // answer must be the same both times.
        Assert.Equal("key was Key", Assert.Single(Changed()));
        Say("A key!");
        Assert.Equal("key was Key", Assert.Single(Changed()));
    }

    void MarkAll(string language)
    {
        TextRecord[] texts = [.. Wanted.Select(static text => text.Text)];
        new Seen(_folder.FullPath).Mark(texts, language, texts);
    }

    string[] Changed()
    {
        // Texts already marked for German are dropped before the history is searched.
        var seen = new Seen(_folder.FullPath);
        return
        [
            .. new History(_folder.FullPath)
                .FindChanged("de-DE", Wanted.Where(text => !seen.Has(text.Text, "de-DE")))
                .Select(static one => $"{one.Text.Text.Name} was {one.Was}"),
        ];
    }

    /// <summary>
    /// Without german the translation's file stays untouched, which is how a text changes alone.
    /// Each call has to change some file, because git refuses an empty commit and Git would then
    /// fail the test.
    /// </summary>
    void Say(string english, string? german = null)
    {
        _folder.With("texts/things.json", $$"""{ "key": { "ko": "열쇠", "en": "{{english}}" } }""");
        if (german is not null)
            WriteGerman(
                $$"""
                {
                  "key": "{{german}}"
                }
                """
            );
        Git("add", ".");
        // Name, email and signing are set for this one command, so the commit doesn't depend on
        // how git is set up on the machine.
        Git(
            "-c",
            "user.name=Somebody",
            "-c",
            "user.email=",
            "-c",
            "commit.gpgSign=false",
            "commit",
            "-q",
            "-m",
            english
        );
    }

    void WriteGerman(string file) => _folder.With("languages/de-DE/things.json", file);

    /// <summary>
    /// Waits for git to end, so that commands follow one another, and fails the test at once on any
    /// exit code but 0. It needs git on the path.
    /// </summary>
    void Git(params string[] what)
    {
        using Process git = Process.Start(new ProcessStartInfo("git", what) { WorkingDirectory = _folder.FullPath });
        git.WaitForExit();
        Assert.Equal(0, git.ExitCode);
    }
}
