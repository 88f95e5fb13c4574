using Engine;

/// <summary>One of the blessings that a season offers. A tap tells about it.</summary>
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
