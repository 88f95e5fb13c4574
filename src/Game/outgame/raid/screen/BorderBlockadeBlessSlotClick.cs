using Engine;

/// <summary>A blessing that the season offers. A tap tells what it does.</summary>
public sealed class BorderBlockadeBlessSlotClick : Component
{
    public required BingoSlotUI face;

    public void Bind(BlessInstance? bless)
    {
        Object.IsOn = bless is not null;
        if (bless?.BaseData != face.GetCurrentBless()?.BaseData)
            face.SetBless(bless);
    }
}
