/// <summary>Which special dungeons the player has seen to be open since the game was started.</summary>
public sealed class SeenDungeons
{
    bool _classic,
        _goldenGhoul,
        _stardust;

    public bool HasNew(bool isClassicOpen, bool isGoldenGhoulOpen, bool isStardustOpen) =>
        isClassicOpen && !_classic || isGoldenGhoulOpen && !_goldenGhoul || isStardustOpen && !_stardust;

    public void See(bool isClassicOpen, bool isGoldenGhoulOpen, bool isStardustOpen)
    {
        _classic |= isClassicOpen;
        _goldenGhoul |= isGoldenGhoulOpen;
        _stardust |= isStardustOpen;
    }
}
