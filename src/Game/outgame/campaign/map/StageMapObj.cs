using System.Numerics;
using Engine;

/// <summary>
/// One place on the road of the world map. Places behind the hero are lit, the next one is a shadow with a name, and
/// the one after it lies in the mist.
/// </summary>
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

    /// <summary>The colours of the next place (near), and of the places behind it (far).</summary>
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

    /// <param name="part">1 while mist hides the place, and 0 once it is gone.</param>
    public void ShowMist(float part)
    {
        veil.Object.IsOn = mist.Object.IsOn = part > 0;
        veil.tint = nearVeil.WithAlpha(nearVeil.A * part);
        Haze(nearMist, nearHaze.WithAlpha(nearHaze.A * part));
        stageImage.tint = new Color(
            float.Lerp(1, shadow.R, part),
            float.Lerp(1, shadow.G, part),
            float.Lerp(1, shadow.B, part)
        );
    }

    public void Begin(StageType stage, bool isLeft)
    {
        type = stage;
        stageImage.picture = PlaceLook.Find(stage)?.onMap;
        lit.picture = isLeft ? leftRoad : rightRoad;
        ahead.picture = isLeft ? leftRoadAhead : rightRoadAhead;
        stageName.WriteBy(() => StageNames.Of(stage).Name);
        if (!isLeft)
            return;
        foreach (Image part in new[] { lit, lantern, ahead, mist })
        {
            Box box = part.Object.Need<Box>();
            box.at = box.at with { Offset = box.at.Offset * new Vector2(-1, 1) };
        }
    }

    /// <param name="steps">How many places the hero has to go to come here; below 0 for places behind him.</param>
    public void Show(int steps)
    {
        const int StepsInSight = 2;
        Object.IsOn = steps <= StepsInSight;
        here.Object.IsOn = steps == 0;
        stageImage.Object.Need<Box>().size = steps == 0 ? _large : _usual;
        ShowMist(Math.Clamp(steps, 0, 1));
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

    /// <summary>Changes all parts of the mist: in a wide window it goes on to both sides.</summary>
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
