using System.Numerics;
using Engine;

/// <summary>A hero of a story. His lamp burns once he has come far enough.</summary>
public sealed class CodexHeroFace : Component
{
    public required FigureImage figure;
    public required Image lamp;
    public required Text level;
    public required Picture lit,
        unlit;
    public required Color missing,
        missingWords,
        words;

    /// <param name="place">How far to the right of the picture's middle the face stands.</param>
    public void Show(HeroDictionaryRequirement asked, float place)
    {
        bool isThere = CodexNews.IsMet(SaveLoadDataManager.Instance.Server, asked);
        figure.picture = DataManager.Instance.PlayerDB.GetPlayerByType(asked.playerType)?.GetFigure(0);
        // All figures are drawn looking left.
        figure.mirror = place < 0;
        figure.tint = isThere ? Color.White : missing;
        lamp.picture = isThere ? lit : unlit;
        level.Value = AnimatedCurrencyDisplay.FormatNumber(asked.requiredBreakthroughLevel);
        level.color = isThere ? words : missingWords;
        Box box = Object.Need<Box>();
        box.at = box.at with { Offset = new Vector2(place, box.at.Offset.Y) };
    }
}
