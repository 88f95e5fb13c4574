namespace Engine;

/// <summary>
/// A word that a clip raises at a certain moment: "hit", "step", "free". Some words come with a number, a duration or a
/// name.
/// </summary>
public readonly record struct ClipEvent(
    float At,
    string Raise,
    float Value = 0,
    float Seconds = 0,
    string? Name = null
);
