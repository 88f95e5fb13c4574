/// <summary>Why a song can't be played.</summary>
/// <param name="Text">What designers read when the game starts.</param>
/// <param name="Error">What the exception says. Others who build on this game know it by these words.</param>
sealed record SongMistake(string Text, string Error, string Field, int? Index = null)
{
    public InvalidOperationException Exception => new(Error);

    public void Tell(ContentCheck check) => check.Mistake(Text, Field, Index);
}
