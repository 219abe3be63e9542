namespace Varnolo.Debug.Visits;

internal static class AutomatedTestManagerExtensions
{
    extension(AutomatedTestManager manager)
    {
        /// <summary>The session that is being recorded, from the start of the game until the tester stops. Otherwise null.</summary>
        public TestSequence? RecordOnStart => manager.RecordedSession;

        /// <summary>The session that is being replayed, from the start of the game until its last step. Otherwise null.</summary>
        public TestSequence? SimulateOnStart => manager.ReplayedSession;
    }
}
