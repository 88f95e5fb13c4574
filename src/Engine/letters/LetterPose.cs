using System.Numerics;

namespace Engine;

/// <summary>How far a letter is on its way in or out.</summary>
public record struct LetterPose()
{
    /// <summary>Canvas units, y upwards.</summary>
    public Vector2 Shift;
    public float Scale = 1;
    public float Alpha = 1;
}

/// <summary>Asked for every letter of an animated text, for every picture; blanks count too.</summary>
public delegate LetterPose LetterMotion(int letter);
