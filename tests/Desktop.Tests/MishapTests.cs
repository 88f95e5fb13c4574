/*
 * Checks the sentences that a player reads when something goes wrong. Mishap.Report turns an
 * exception into a message and PlayersWords.Say puts it into the language of the options that
 * Speaking builds. The last test damages a copy of the game's files and expects GameFiles.Read to
 * refuse it.
 */
using Engine;
using Xunit;

/// <summary>
/// xunit runs tests of one collection one after another, never side by side.
/// </summary>
[Collection("console")]
public sealed class MishapTests
{
    [Fact]
    public void The_player_is_told_where_the_report_lies()
    {
        string folder = Directory.CreateTempSubdirectory("mishap-").FullName;
        string told = PlayersWords.Say(
            Mishap.Report(new InvalidOperationException("The door has no room."), new FolderFiles(folder), folder),
            Speaking("ko")
        );
        // The path must stand in the sentence exactly as the file lies on the disk, since the
        // player has to find it.
        string report = Path.Combine(folder, "last-error.txt");
        Assert.EndsWith($"{report}에 기록되었습니다.", told);
        Assert.Contains("The door has no room.", File.ReadAllText(report));
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Where_nothing_can_be_written_the_sentence_stands_alone() =>
        Assert.EndsWith(
            "안전합니다.",
            PlayersWords.Say(
                Mishap.Report(new InvalidOperationException(), new NoFiles("there is no disk"), ""),
                Speaking("ko")
            )
        );

    [Fact]
    public void It_is_said_in_the_players_language()
    {
        Assert.Equal("게임이 이미 실행 중입니다.", PlayersWords.Say($"The game is already running.", Speaking("ko")));
        // Better a foreign sentence than none.
        Assert.Equal("No text says 5.", PlayersWords.Say($"No text says {5}.", Speaking("ko")));
    }

    static Options Speaking(string language) => Options.Parse(["--locale", language], out _);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Pictures_cut_off_while_they_were_copied_are_said_in_a_sentence(bool isChecked)
    {
        string folder = Directory.CreateTempSubdirectory("baked-").FullName,
            whole = PictureBook.FindFolder();
        byte[] index = File.ReadAllBytes(Path.Combine(whole, PictureBook.FileName));
        // Half an index is still a file that exists, so only reading its content can show the
        // damage.
        File.WriteAllBytes(Path.Combine(folder, PictureBook.FileName), index[..(index.Length / 2)]);
        // All else is whole, or that would be told.
        foreach (string sounds in new[] { "sounds", "music" })
        {
            Directory.CreateDirectory(Path.Combine(folder, sounds));
            File.Copy(Path.Combine(whole, sounds, "index.json"), Path.Combine(folder, sounds, "index.json"));
        }
        // The message must be the same whichever answer the callback gives.
        var said = Assert.Throws<CannotStartException>(() => GameFiles.Read(folder, () => isChecked));
        Assert.Matches(@"^Some game files are damaged\..*\(pictures: ", said.Message);
        Directory.Delete(folder, true);
    }
}
