/// <summary>A side as seen by a character, from the way that he faces.</summary>
public enum LocalDirection
{
    Forward = 0,
    Back = 1,
    Left = 2,
    Right = 3,
}
