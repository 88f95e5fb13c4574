/// <summary>The screen from which a practice began. It is open again afterwards.</summary>
public enum CharacterPracticeReturnTarget
{
    CharacterSelect = 0,
    CharacterInfo = 1,
}
