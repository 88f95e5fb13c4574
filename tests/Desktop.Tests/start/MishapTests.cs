/*
 * Checks what a player is told after a crash: Mishap.Report writes the report and returns a
 * sentence, which PlayersWords then says in Korean.
 */
using Engine;
using Xunit;

public sealed class MishapTests
{
    [Fact]
    public void The_player_is_told_where_the_report_lies()
    {
        using var folder = new TestFolder();
        string told = PlayersWords.Say(
            Mishap.Report(
                new InvalidOperationException("The door has no room."),
                new FolderFiles(folder.FullPath),
                folder.FullPath
            ),
            KoreanPlayer.Options
        );
        // The sentence has to name the very file that holds the exception's message.
        string report = folder["last-error.txt"];
        Assert.EndsWith($"{report}에 기록되었습니다.", told);
        Assert.Contains("The door has no room.", File.ReadAllText(report));
    }

    /// <summary>
    /// With no file written, the sentence must not end by naming one.
    /// </summary>
    [Fact]
    public void Where_nothing_can_be_written_the_sentence_stands_alone() =>
        Assert.EndsWith(
            "안전합니다.",
            PlayersWords.Say(
                Mishap.Report(new InvalidOperationException(), new NoFiles("there is no disk"), ""),
                KoreanPlayer.Options
            )
        );
}
