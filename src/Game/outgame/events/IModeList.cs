/// <summary>The popup with all special modes. Whoever has it adds itself to the game.</summary>
public interface IModeList
{
    bool IsOpen { get; }
    void Open();
    bool IsModeUnlocked(GameModeType mode);

    /// <summary>At the raid, with its entry.</summary>
    void OpenBorderBlockadeEntryFromShortcut();
}
