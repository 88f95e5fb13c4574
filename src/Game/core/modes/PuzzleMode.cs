/// <summary>A puzzle is thought over before the first step, so the player must see all of it.</summary>
sealed class PuzzleMode : SpecialMode
{
    public override bool ShowsWholeRooms => true;
    public override bool ShowsKarma => false;
}
