using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// The fire of the camp, where the player chooses his hero. On his first visit it is cold, and he lights it.
/// </summary>
public sealed class CampFire : NamedFeature
{
    const float FlameSeconds = 0.8f,
        NewsSeconds = 1;

    /// <summary>The picture of the fire while it isn't lit.</summary>
    public required Picture cold;
    public required Sprite flame;

    /// <summary>A dot that shows while a hero can be recruited or raised here, as on the doors of the camp.</summary>
    public required Sprite news;
    public RoomLight[] lights = [];
    public required SoundClip bonfireLightSfx;
    public float bonfireLightVolume = 1;

    Picture? _burning;
    float[] _strengths = [];
    double _nextNews;

    public bool IsLit { get; private set; }
    public override bool IsLow => true;

    protected override bool HasNews => news.Object.IsOn;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public override void Interact(Player player)
    {
        // Opening it again would forget what follows the first choice.
        if (UIManager.Instance.CurrentOpenPopup is CharacterSelectPopupUI)
            return;
        if (!IsLit)
            Light();
        if (!TryTeach(player))
            PopupCanvasManager.Instance.OpenCharacterSelectPopup();
    }

    protected override void Created()
    {
        base.Created();
        _burning = flame.picture;
        _strengths = [.. lights.Select(static light => light.strength)];
        IsLit = Save.IsCampBonfireInteractCompleted;
        if (IsLit)
            return;
        flame.picture = cold;
        foreach (RoomLight light in lights)
            light.strength = 0;
    }

    protected override void Update()
    {
        if (Clock.IsRealOver(_nextNews))
        {
            _nextNews = Clock.RealTime + NewsSeconds;
            news.Object.IsOn = IsLit && HeroNews.HasAny();
        }
        base.Update();
    }

    /// <summary>Lights the fire, and its light spreads over the camp.</summary>
    void Light()
    {
        IsLit = true;
        flame.picture = _burning;
        Sfx.PlayClipAt(bonfireLightSfx, Object.Position, bonfireLightVolume);
        Game.Tweens.Run(this, FlameSeconds, part =>
            {
                for (int i = 0; i < lights.Length; i++)
                    lights[i].strength = _strengths[i] * part;
            })
            .With(Ease.OutBack)
            .InRealTime();
    }

    /// <summary>
    /// Begins the lesson about the fire, which leads to the choice of a hero. False when the player has had it.
    /// </summary>
    bool TryTeach(Player player) =>
        TutorialManager.Instance.StartTutorialSequence(
            TutorialStepType.CampBonfireInteract,
            player.Object,
            onComplete: ChooseFirst
        );

    void ChooseFirst()
    {
        // The next goal is shown only after the choice.
        TutorialManager.Instance.HideMilestone();
        PopupCanvasManager.Instance.OpenCharacterSelectPopup(FinishFirstVisit);
    }

    void FinishFirstVisit()
    {
        if (IsActive)
            Run(Co_FinishFirstVisit());
        else
            Save.MarkCampBonfireInteractCompleted();
    }

    /// <summary>Waits one step, until the screen has closed and the chosen hero is in the room.</summary>
    static IEnumerator Co_FinishFirstVisit()
    {
        yield return null;
        Save.MarkCampBonfireInteractCompleted();
        CampGoals.Resume();
    }
}
