using Engine;

/// <summary>Where heroes are tried.</summary>
public sealed class CharacterPracticeSessionSettings : Singleton<CharacterPracticeSessionSettings>
{
    public required Template practiceMapPrefab;
}
