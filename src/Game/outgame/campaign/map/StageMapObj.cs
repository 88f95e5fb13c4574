using System.Numerics;
using Engine;

/// <summary>One place of the world map: won, here, a shadow that has a name, or lost in the mist.</summary>
public sealed class StageMapObj : Component
{
    static readonly Vector2 _usual = new(389, 461),
        _large = new(432, 512);

    public required Image lit,
        lantern,
        stageImage,
        veil,
        ahead,
        mist;
    public required Box here;
    public required Text stageName;
    public required Picture rightRoad,
        leftRoad,
        rightRoadAhead,
        leftRoadAhead,
        nearMist,
        farMist;

    /// <summary>Of the next place, and of those behind it.</summary>
    public required Color shadow,
        nearVeil,
        farVeil,
        nearHaze,
        farHaze,
        dimName,
        hereRoad,
        nearRoad,
        farRoad;

    readonly List<Image> _mists = [];

    public StageType type { get; private set; }

    /// <summary>How much of the road that leads on from here is lit.</summary>
    public float Lit
    {
        get => lit.filled;
        set
        {
            lit.filled = value;
            lit.Object.IsOn = value > 0;
            ahead.filled = 1 - value;
        }
    }

    /// <summary>1 while it hides what comes later.</summary>
    public float Mist
    {
        set
        {
            veil.Object.IsOn = mist.Object.IsOn = value > 0;
            veil.tint = nearVeil.WithAlpha(nearVeil.A * value);
            Haze(nearMist, nearHaze.WithAlpha(nearHaze.A * value));
            stageImage.tint = new Color(
                float.Lerp(1, shadow.R, value),
                float.Lerp(1, shadow.G, value),
                float.Lerp(1, shadow.B, value)
            );
        }
    }

    public void Begin(StageType stage, bool isLeft)
    {
        type = stage;
        stageImage.picture = PlaceLook.FindOnMap(stage)?.onMap;
        lit.picture = isLeft ? leftRoad : rightRoad;
        ahead.picture = isLeft ? leftRoadAhead : rightRoadAhead;
        stageName.WriteBy(() => DungeonEntryUiDataProvider.GetLocalizedStageName(stage));
        if (!isLeft)
            return;
        foreach (Image part in new[] { lit, lantern, ahead, mist })
        {
            Box box = part.Object.Need<Box>();
            box.at = box.at with { Offset = box.at.Offset * new Vector2(-1, 1) };
        }
    }

    /// <param name="steps">How many places the hero has to go until he is here; below 0 where he was before.</param>
    public void Show(int steps)
    {
        const int StepsInSight = 2;
        Object.IsOn = steps <= StepsInSight;
        here.Object.IsOn = steps == 0;
        stageImage.Object.Need<Box>().size = steps == 0 ? _large : _usual;
        Mist = Math.Clamp(steps, 0, 1);
        if (steps > 1)
        {
            veil.tint = farVeil;
            Haze(farMist, farHaze);
        }
        Lit = steps < 0 ? 1 : 0;
        lantern.Object.IsOn = steps < 0;
        ahead.Object.IsOn = steps >= 0;
        ahead.tint = steps switch
        {
            0 => hereRoad,
            1 => nearRoad,
            _ => farRoad,
        };
        stageName.Object.IsOn = steps is < 0 or 1 && type != StageType.Camp;
        stageName.color = steps == 1 ? dimName : null;
    }

    /// <summary>In a wide window it goes on to both sides.</summary>
    void Haze(Picture picture, Color tint)
    {
        if (_mists.Count == 0)
            mist.Object.GetAllInChildren(_mists, alsoInactive: true);
        foreach (Image part in _mists)
        {
            part.picture = picture;
            part.tint = tint;
        }
    }
}
