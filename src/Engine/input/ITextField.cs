namespace Engine;

/// <summary>Where typed text goes while a field is being written in.</summary>
public interface ITextField
{
    /// <summary>On the canvas: the system shows its list of syllables there.</summary>
    Area Caret { get; }

    void Type(string text);

    /// <summary>
    /// Korean, Japanese and Chinese letters in the making; each call replaces the one before, and an empty one ends it.
    /// </summary>
    void Compose(string text);

    /// <summary>
    /// Keys that are no text: Backspace, arrows, Enter, Escape, and all of a game pad. Held ones come again and again.
    /// </summary>
    void Press(Key key);
}
