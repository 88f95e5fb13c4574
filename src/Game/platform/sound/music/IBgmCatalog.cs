namespace Audio.BGM;

/// <summary>Which track and which sound belong to a state of the music.</summary>
public interface IBgmCatalog
{
    BgmEntry GetEntry(BgmState state, BgmContext context);
    BgmFxPreset GetFxPreset(BgmFxPresetId id);
    float DefaultFadeIn { get; }
    float DefaultFadeOut { get; }
}
