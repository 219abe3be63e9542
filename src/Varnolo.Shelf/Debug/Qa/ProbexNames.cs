using Stagix;
using Varnolo.Debug.Values;

namespace Varnolo.Debug.Qa;

/// <summary>Second names for members of the QA mode. A "probexable" is a component whose methods or fields testers can use while the game runs.</summary>
internal static class ProbexNames
{
    extension(ManualTestManager manager)
    {
        /// <summary>Whether testers can turn on the QA mode.</summary>
        public bool ShowQA
        {
            get => manager.IsAvailable;
            set => manager.IsAvailable = value;
        }

        /// <summary>Whether the QA mode is on.</summary>
        public bool EnableQAOptions
        {
            get => manager.IsOn;
            set => manager.IsOn = value;
        }

        /// <summary>Whether the list of methods that testers can call is open. Despite the name, this has nothing to do with the build.</summary>
        public bool ShowOnBuild
        {
            get => manager.List.IsOpen;
            set => manager.List.IsOpen = value;
        }

        public List<QAMethod> QaButtonMethods => manager.Buttons;

        public List<ProbexMethod> ProbexableMethods => manager.List.Methods;

        /// <summary>Everything that was logged while the list was open, newest first.</summary>
        public string LogList => manager.List.LoggedText;

        public void FindProbexables() => manager.List.FindMethods();

        /// <summary>Updates the list if it's open.</summary>
        public void Refresh()
        {
            if (manager.List.IsOpen && manager.IsOnNode) manager.List.FindMethods();
        }
    }

    extension(QAMethod button)
    {
        public Stagelet Probexable => button.Script;

        public string Method => button.Id;
    }

    extension(ProbexMethod method)
    {
        public Stagelet Probexable => method.Component;
    }

    extension(TestField test)
    {
        public SceneObject Probexable => test.Component;
    }

    extension(ProbexTestScript)
    {
        /// <summary>Whether the script's button is shown in this frame. Drawn at random each time, to test a button that comes and goes.</summary>
        public static bool IsQABUttonValid => ProbexTestScript.ShowInHalfOfAllFrames();
    }
}
