using Engine;

/// <summary>
/// A star of a stage, and what it is given for. A won star shines and its words are dim; the words of an open one are
/// bright.
/// </summary>
public sealed class StageGoal : Component
{
    public required Image star;
    public required Text word;
    public required Picture won,
        open;
    public required TextStyle wonWord,
        openWord;

    /// <summary>Seen only around a star that was won.</summary>
    public required Box shine,
        gleam;

    public void Show(string task, bool isWon)
    {
        word.Value = task;
        word.style = isWon ? wonWord : openWord;
        star.picture = isWon ? won : open;
        shine.Object.IsOn = gleam.Object.IsOn = isWon;
    }
}
