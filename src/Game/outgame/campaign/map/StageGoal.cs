using Engine;

/// <summary>
/// A star of a stage and what it is given for. Won, it shines and its words are dim; what is left to do is bright.
/// </summary>
public sealed class StageGoal : Component
{
    public required Image star;
    public required Text word;
    public required Picture won,
        open;
    public required TextStyle wonWord,
        openWord;

    /// <summary>Only seen around a star that was won.</summary>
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
