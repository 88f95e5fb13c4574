/*
 * Holds the stages of TitlePreloadCoordinator, which starts at Idle, the default value.
 */
namespace OutGame.Boot;

public enum TitleFlowState
{
    Idle,
    Authenticating,
    Preloading,
    ReadyToEnter,
    PreloadFailed,
}
