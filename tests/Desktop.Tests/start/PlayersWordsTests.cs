/*
 * Checks that PlayersWords finds the Korean text for an English sentence that stops the start,
 * whether it is given directly or taken from an exception.
 */
using Xunit;

public sealed class PlayersWordsTests
{
    [Fact]
    public void What_stops_the_start_is_said_in_the_players_language()
    {
        Assert.Equal(
            "게임이 이미 실행 중입니다.",
            PlayersWords.Say($"The game is already running.", KoreanPlayer.Options)
        );
        Assert.StartsWith("게임 파일이 손상되었습니다.", PlayersWords.Say(Damaged.Sentence, KoreanPlayer.Options));
        Assert.StartsWith(
            "이 기기에서는 게임을 그릴 수 없습니다.",
            PlayersWords.Say(new NoWindowException("no driver").Sentence, KoreanPlayer.Options)
        );
        // Better a foreign sentence than none.
        Assert.Equal("No text says 5.", PlayersWords.Say($"No text says {5}.", KoreanPlayer.Options));
    }

    /// <summary>
    /// Reading fails as it would at the end of a file cut short, and ReadBaked turns that into the
    /// exception whose sentence is for the player.
    /// </summary>
    static CannotStartException Damaged =>
        Assert.Throws<CannotStartException>(() =>
            GameFiles.ReadBaked<object>("sounds", static () => throw new EndOfStreamException())
        );
}
