namespace Engine;

/// <summary>
/// A word that a clip raises when it passes a moment: "hit", "step", "free". Some words go with a number, with how long
/// it lasts or with a name.
/// </summary>
public readonly record struct ClipEvent(
    float At,
    string Raise,
    float Value = 0,
    float Seconds = 0,
    string? Name = null
);
