@echo off
rem Builds everything, judges its style and content, and runs every test and journey.
rem "test mail" builds quickly and runs only the tests and journeys with that word in the name of their file or folder.
setlocal
cd /d "%~dp0"
set first=%~1
if not defined first goto all
if "%first:~0,1%"=="-" goto all
call play.cmd quick test %first%
exit /b %errorlevel%

:all
call tools\prepare.cmd
if errorlevel 1 exit /b 1
dotnet build Sunmere.slnx -c Release -v q --nologo || exit /b 1
rem Tells play.cmd that nothing is left to build.
echo %date% %time% >src\sunmere\bin\built.txt
dotnet format Sunmere.slnx --verify-no-changes --no-restore || exit /b 1
dotnet test --solution Sunmere.slnx -c Release --no-build %* || exit /b 1
set sunmere=dotnet src\sunmere\bin\Release\net10.0\sunmere.dll
%sunmere% check || exit /b 1
%sunmere% journey opening picture window --offscreen || exit /b 1
%sunmere% journey tests\journeys
