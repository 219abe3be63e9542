namespace Varnolo.Debug.Visits;

/// <summary>Second names for the sessions that are recorded or replayed. They are called "on start" because both begin when the game starts.</summary>
internal static class AutomatedTestManagerExtensions
{
    extension(AutomatedTestManager manager)
    {
        /// <summary>The session that is being recorded, or null.</summary>
        public TestSequence? RecordOnStart => manager.RecordedSession;

        /// <summary>The session that is being replayed, or null.</summary>
        public TestSequence? SimulateOnStart => manager.ReplayedSession;
    }
}
