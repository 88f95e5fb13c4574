using Engine;

namespace QuestSystem;

/// <summary>One quest of the chain: the player has to kill a number of enemies.</summary>
public sealed class QuestData
{
    public string questId = "";

    /// <summary>The text of the quest. It gets the target.</summary>
    public required TextRecord titleKey;

    /// <summary>The number of foes.</summary>
    public int targetValue = 1;
    public int order = 1;

    /// <summary>The id of the quest that follows; empty for the last one.</summary>
    public string nextQuestId = "";

    /// <summary>Gold of the run. It is paid without the server, and again after each start of the game.</summary>
    public int gold = 1;
}
