/// <summary>
/// Leads from the waves to their boss. It opens at once, and only when the last wave is beaten. No room of this game
/// has it: the rooms with waves have a common portal.
/// </summary>
public sealed class WaveBossPortal : Portal
{
    bool IsWon => OwnerRoom is { IsWaveBattleRoom: true, IsCleared: true };

    public override void SetGateState(bool open, bool immediate) => IsOpen = IsPassable = open && IsWon;

    public override void OnCharacterEnter(Character character)
    {
        if (character is not Player || !IsPassable || IsProcessingEnter || !IsWon)
            return;
        GameManager game = GameManager.Instance;
        if (game.onTransition || game.CurrentRoom != OwnerRoom)
            return;
        // Never taken back: the next floor takes the place of this room.
        IsProcessingEnter = true;
        game.MoveToNextFloor();
    }
}
